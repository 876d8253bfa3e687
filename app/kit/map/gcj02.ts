import type { Position } from './projection'

// Chinese maps are shifted against what a phone measures (WGS-84) by some hundred metres, by this rule.

const AXIS = 6_378_245
const FLATNESS = 0.006_693_421_622_965_943

const wave = (x: number, ...parts: [height: number, frequency: number][]) =>
  parts.reduce((sum, [height, frequency]) => sum + height * Math.sin(frequency * Math.PI * x), 0) * (2 / 3)

function shift(x: number, y: number) {
  const ripple = wave(x, [20, 6], [20, 2])
  return {
    north:
      -100 +
      2 * x +
      3 * y +
      0.2 * y * y +
      0.1 * x * y +
      0.2 * Math.sqrt(Math.abs(x)) +
      ripple +
      wave(y, [20, 1], [40, 1 / 3], [160, 1 / 12], [320, 1 / 30]),
    east:
      300 +
      x +
      2 * y +
      0.1 * x * x +
      0.1 * x * y +
      0.1 * Math.sqrt(Math.abs(x)) +
      ripple +
      wave(x, [20, 1], [40, 1 / 3], [150, 1 / 12], [300, 1 / 30]),
  }
}

const abroad = ({ longitude, latitude }: Position) =>
  longitude < 72.004 || longitude > 137.8347 || latitude < 0.8293 || latitude > 55.8271

/** A measured position as Chinese maps show it. */
export function toGcj02(measured: Position): Position {
  if (abroad(measured)) return measured
  const { longitude, latitude } = measured
  const { north, east } = shift(longitude - 105, latitude - 35)
  const angle = (latitude * Math.PI) / 180
  const bulge = 1 - FLATNESS * Math.sin(angle) ** 2
  const degree = Math.PI / 180
  return {
    latitude: latitude + north / (((AXIS * (1 - FLATNESS)) / bulge ** 1.5) * degree),
    longitude: longitude + east / ((AXIS / Math.sqrt(bulge)) * Math.cos(angle) * degree),
  }
}
