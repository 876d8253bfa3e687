import type { KnownPlace } from '#contract/places'
import { shallowReactive } from 'vue'
import { fromPlane, toPlane, type Point } from './projection'
import { placesBetween } from './service'

// Known places as the map names them when near, fetched square by square.

interface Landmark extends Pick<KnownPlace, 'name' | 'kind'> {
  at: Point
}

/** Squares of the plane: each some 40 km wide. */
const SQUARES = 1024

const squares = shallowReactive(new Map<string, Landmark[]>())
const asked = new Set<string>()

/** What has arrived of the landmarks between two corners; the rest is asked for. */
export function landmarksBetween(from: Point, to: Point) {
  const found: Landmark[] = []
  for (let x = Math.floor(from.x * SQUARES); x <= to.x * SQUARES; x++)
    for (let y = Math.floor(from.y * SQUARES); y <= to.y * SQUARES; y++) {
      found.push(...(squares.get(`${x}/${y}`) ?? []))
      void fetchSquare(x, y)
    }
  return found
}

async function fetchSquare(x: number, y: number) {
  const square = `${x}/${y}`
  if (asked.has(square)) return
  asked.add(square)
  try {
    const opposite = { x: (x + 1) / SQUARES, y: (y + 1) / SQUARES }
    const places = await placesBetween(fromPlane({ x: x / SQUARES, y: y / SQUARES }), fromPlane(opposite))
    squares.set(
      square,
      places.map(({ name, kind, ...place }) => ({ name, kind, at: toPlane(place) })),
    )
  } catch {
    // The map does without the names, and asks again when it is moved.
    asked.delete(square)
  }
}
