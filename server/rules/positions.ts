import { or } from 'drizzle-orm'
import type { Work } from '../database'
import { beginsWith } from '../queries'
import { positions } from '../tables/positions'
import type { User } from '../tables/users'

// People near a place are found by cells: a square of the map has four quarters, each of them four again. A cell is
// named by the quarters that lead to it, so all within a cell have names that begin with its own.

interface Point {
  longitude: number
  latitude: number
}

/** Cells of the last level are some 300 m wide. */
const DEEPEST = 17
/** From a few streets around a place to the whole earth. Where people are many, the steps are small. */
export const LEVELS = [17, 16, 15, 14, 13, 12, 11, 10, 8, 6, 4, 2, 0]

const cellAt = (x: number, y: number, level: number) =>
  Array.from({ length: level }, (_, i) => {
    const half = 2 ** (level - 1 - i)
    return (Math.floor(x / half) % 2) + 2 * (Math.floor(y / half) % 2)
  }).join('')

function placeIn({ longitude, latitude }: Point, level: number) {
  const cells = 2 ** level
  const within = (part: number) => Math.min(cells - 1, Math.max(0, Math.floor(part * cells)))
  return { x: within((longitude + 180) / 360), y: within((latitude + 90) / 180), cells }
}

/** In a query on `positions`: those in the cell of a place, and in those around it. */
export function cellsAround(point: Point, level: number) {
  const { x, y, cells } = placeIn(point, level)
  const around = [-1, 0, 1].flatMap((east) => [-1, 0, 1].map((north) => [x + east, y + north] as const))
  return or(
    ...around
      .filter(([, north]) => north >= 0 && north < cells)
      .map(([east, north]) => beginsWith(positions.cell, cellAt((east + cells) % cells, north, level))),
  )
}

/** Keeps where a user was last. Without an `address` the old one is forgotten. */
export function savePosition(
  { db, now }: Work,
  { id: user_id }: User,
  { longitude, latitude, address = '' }: Point & { address?: string },
) {
  const { x, y } = placeIn({ longitude, latitude }, DEEPEST)
  const position = { user_id, address, longitude, latitude, cell: cellAt(x, y, DEEPEST), updated_at: now }
  db.insert(positions).values(position).onConflictDoUpdate({ target: positions.user_id, set: position }).run()
}
