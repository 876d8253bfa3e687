import { type Column, eq, or } from 'drizzle-orm'
import { BLUR } from '#contract/mapTalk'
import type { Database, Work } from '../../database'
import { beginsWith } from '../../queries'
import { positions } from '../../tables/positions'
import type { User } from '../../tables/users'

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

/** The cell of a place, to be stored with it. */
export function cellOf(point: Point) {
  const { x, y } = placeIn(point, DEEPEST)
  return cellAt(x, y, DEEPEST)
}

/** In a query: those whose `cell` is the one of a place, or one of those around it. */
export function cellsAround(cell: Column, point: Point, level: number) {
  const { x, y, cells } = placeIn(point, level)
  const around = [-1, 0, 1].flatMap((east) => [-1, 0, 1].map((north) => [x + east, y + north] as const))
  return or(
    ...around
      .filter(([, north]) => north >= 0 && north < cells)
      .map(([east, north]) => beginsWith(cell, cellAt((east + cells) % cells, north, level))),
  )
}

/**
 * The place of a user within the square where they are: always the same one, so that nobody learns more by asking
 * often, and another one for each, so that those in one square can be told apart.
 */
function blurred({ id }: User, { longitude, latitude }: Point): Point {
  // The multiples of these fill a square evenly.
  const [across, up] = [(id * 0.7548776662) % 1, (id * 0.569840291) % 1]
  const within = (degrees: number, part: number) =>
    Number(((Math.floor(degrees / BLUR) + part) * BLUR).toFixed(6))
  return { longitude: within(longitude, across), latitude: within(latitude, up) }
}

/** How far a phone that lies still may take itself to have moved, in degrees. */
const WOBBLE = BLUR / 3

const isAtSquare = (degrees: number, before: number) => {
  const beyond = degrees - Math.floor(before / BLUR) * BLUR
  return beyond > -WOBBLE && beyond < BLUR + WOBBLE
}

/**
 * The same for a user who was seen before. Whoever lives at the border of two squares stays in one of them: to go to
 * and fro would tell everybody that they are at the border.
 */
const steadied = (user: User, exact: Point, seen?: Point) =>
  seen && isAtSquare(exact.longitude, seen.longitude) && isAtSquare(exact.latitude, seen.latitude)
    ? seen
    : blurred(user, exact)

/** How far from where it was seen last a phone may still take itself to be, in degrees. */
const ASTRAY = 2 * BLUR

/**
 * Where others see a place that a user has chosen. Some phones send their own as if it were chosen: what is close to
 * where the user was seen last is blurred like that, and so is any place of a user who has never been seen.
 */
export function placeShown(user: User, chosen: Point, seen?: Point): Point {
  const isElsewhere =
    seen &&
    (Math.abs(chosen.longitude - seen.longitude) > ASTRAY ||
      Math.abs(chosen.latitude - seen.latitude) > ASTRAY)
  return isElsewhere ? chosen : steadied(user, chosen, seen)
}

/** About where a user was last. */
export const positionOf = (db: Database, { id }: User): Point | undefined =>
  db
    .select({ longitude: positions.longitude, latitude: positions.latitude })
    .from(positions)
    .where(eq(positions.user_id, id))
    .get()

/** Keeps about where a user was last. Without an `address` the old one is forgotten. */
export function savePosition(
  { db, now }: Work,
  user: User,
  { address = '', ...exact }: Point & { address?: string },
) {
  const place = steadied(user, exact, positionOf(db, user))
  const position = { user_id: user.id, address, ...place, cell: cellOf(place), updated_at: now }
  db.insert(positions).values(position).onConflictDoUpdate({ target: positions.user_id, set: position }).run()
}
