import { expect, test } from 'vitest'
import { toGcj02 } from './gcj02'
import { distanceBetween, dragged, pointOf, positionAt, regionOf, type Camera } from './projection'

const size = { width: 390, height: 844 }
const hangzhou: Camera = { longitude: 120.15, latitude: 30.25, scale: 13 }

test('a place and its point on the screen belong together', () => {
  const point = { x: 30, y: 800 }
  const back = pointOf(hangzhou, size, positionAt(hangzhou, size, point))
  expect(back.x).toBeCloseTo(point.x)
  expect(back.y).toBeCloseTo(point.y)
  expect(pointOf(hangzhou, size, hangzhou)).toEqual({ x: 195, y: 422 })
})

test('each zoom level halves the region', () => {
  const wide = regionOf(hangzhou, size)
  const near = regionOf({ ...hangzhou, scale: 14 }, size)
  const width = ({ northeast, southwest }: typeof wide) => northeast.longitude - southwest.longitude
  // 390 px of the 256 · 2¹³ px that go around the earth.
  expect(width(wide)).toBeCloseTo((390 / (256 * 2 ** 13)) * 360)
  expect(width(near)).toBeCloseTo(width(wide) / 2)
  expect(near.northeast.latitude).toBeLessThan(wide.northeast.latitude)
  expect(near.southwest.latitude).toBeGreaterThan(wide.southwest.latitude)
})

test('what lies under the fingers stays there while they drag and stretch', () => {
  const [from, to] = [
    { x: 100, y: 100 },
    { x: 300, y: 250 },
  ]
  const held = positionAt(hangzhou, size, from)
  const point = pointOf(dragged(hangzhou, size, from, to, 14.5), size, held)
  expect(point.x).toBeCloseTo(to.x)
  expect(point.y).toBeCloseTo(to.y)
})

test('a measured position is shifted as on Chinese maps, and left alone abroad', () => {
  // Tian'anmen, as a GPS and as Chinese maps have it.
  const shown = toGcj02({ longitude: 116.391349, latitude: 39.907375 })
  expect(distanceBetween(shown, { longitude: 116.397591, latitude: 39.908776 })).toBeLessThan(5)
  const paris = { longitude: 2.35, latitude: 48.86 }
  expect(toGcj02(paris)).toEqual(paris)
})
