import { eq, sql } from 'drizzle-orm'
import { RoomTemplate } from '#contract/rooms'
import type { Work } from '../../database'
import { users } from '../../tables/users'
import { roomByNumber } from './rooms'

/**
 * Whoever spends star coins in a room rises by them, and falls by what returns: each whole one is a point, in anchors'
 * rooms on a ladder of their own.
 */
export function earnNobility({ db }: Work, { id }: { id: number }, room_num: number, cents: number) {
  const points = Math.trunc(cents / 100)
  const isLive = roomByNumber(db, room_num)!.category.template_id === RoomTemplate.solo
  db.update(users)
    .set(
      isLive
        ? { liveroom_noble_score: sql`${users.liveroom_noble_score} + ${points}` }
        : { chatroom_noble_score: sql`${users.chatroom_noble_score} + ${points}` },
    )
    .where(eq(users.id, id))
    .run()
}
