import { and, eq, or } from 'drizzle-orm'
import type { Database } from '../../database'
import { room_links } from '../../tables/roomLinks'

/** The link that a room has with another one now. */
export const openLink = (db: Database, room_num: number) =>
  db
    .select()
    .from(room_links)
    .where(
      and(
        eq(room_links.end_time, 0),
        or(eq(room_links.room_num, room_num), eq(room_links.rival_num, room_num)),
      ),
    )
    .get()

/** Where those in a room hear one another. Linked rooms do so in an audio room of their own. */
export function audioRoomsOf(db: Database, room_num: number) {
  const link = openLink(db, room_num)
  return [`${room_num}`, ...(link ? [`link${link.id}`] : [])]
}
