import type { PersonAround } from '#contract/mapTalk'
import { mediaUrl, serverUrl } from '@/common/mediaUrl'
import type { MapMarker } from '@/kit/map/markers'
import { earthWidth, type Position, toPlane } from '@/kit/map/projection'

/** Somebody on the map, or a place that the user has marked there. */
export interface MapPoint extends MapMarker, Partial<Pick<PersonAround, 'gender' | 'avatar' | 'message'>> {
  /** Its own, while a user may have several points. */
  id: number
  waste_id: number
  /** Only the face shows, since another message is in the way. */
  folded?: true
}

/** In seconds. An older message waits behind its author's face until somebody taps that. */
const FRESH = 1800

/** How somebody stands on the map at a time in Unix seconds. */
export function pointOfPerson(person: PersonAround, now: number): MapPoint {
  const { waste_id, gender, nickname, avatar, now_longitude, now_latitude, message } = person
  const old = !!message && now - message.createtime > FRESH
  return {
    id: waste_id,
    waste_id,
    gender,
    avatar,
    message,
    title: nickname,
    longitude: now_longitude,
    latitude: now_latitude,
    iconPath: old ? mediaUrl(avatar) : serverUrl('assets/play/1-1.png'),
    round: old,
    width: 30,
    height: 30,
    alpha: 0.8,
    customCallout: message ? { anchorX: 0, anchorY: 30, display: old ? 'BYCLICK' : 'ALWAYS' } : undefined,
  }
}

/**
 * Thins the points out: of those in one cell of a grid over the region, only the first shows. The cells begin in the
 * south-east, and there are more of them the nearer the map looks.
 */
export function getFortMatMarkerList<Point extends Position>(
  { latitude: north, longitude: east }: Position,
  { latitude: south, longitude: west }: Position,
  scale: number,
  points: Point[],
) {
  const [columns, rows] = [scale, scale + Math.floor(scale / 2)]
  const [width, height] = [(east - west) / columns, (north - south) / rows]
  const cells = new Map<number, Point>()
  for (const point of points) {
    const { longitude, latitude } = point
    if (!(south < latitude && latitude < north && west < longitude && longitude < east)) continue
    const column = Math.floor((east - longitude) / width)
    const row = Math.floor((latitude - south) / height)
    const cell = row * Math.ceil(columns) + column
    if (!cells.has(cell)) cells.set(cell, point)
  }
  return [...cells].toSorted(([one], [other]) => one - other).map(([, point]) => point)
}

/** In px: what stands around a title of so many letters, how wide each is, and how high all of it. */
const PILL = { edge: 60, letter: 12, longest: 200, height: 28 }

/** Folds messages that would lie over a newer one. Nearer to them, there is room again. */
export function foldCrowded(points: MapPoint[], scale: number): MapPoint[] {
  const pills = points.flatMap((point) => {
    const { message, customCallout } = point
    if (!message || customCallout?.display !== 'ALWAYS') return []
    const { x, y } = toPlane(point)
    const width = Math.min(PILL.longest, PILL.edge + PILL.letter * message.title.length)
    return { point, x: x * earthWidth(scale), y: y * earthWidth(scale), width, at: message.createtime }
  })
  const open: typeof pills = []
  const folded = new Set<MapPoint>()
  for (const pill of pills.toSorted((one, other) => other.at - one.at)) {
    const isCrowded = open.some(
      ({ x, y, width }) =>
        Math.abs(x - pill.x) < (width + pill.width) / 2 && Math.abs(y - pill.y) < PILL.height,
    )
    if (isCrowded) folded.add(pill.point)
    else open.push(pill)
  }
  return points.map((point) => (folded.has(point) ? { ...point, folded: true } : point))
}
