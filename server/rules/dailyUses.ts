import { and, eq, gte } from 'drizzle-orm'
import { NOTES_A_DAY } from '#contract/letter'
import { startOfDay } from '../clock'
import type { Work } from '../database'
import { countOf } from '../queries'
import { paper_notes } from '../tables/paperNotes'
import { photo_walls } from '../tables/photoWalls'
import type { User } from '../tables/users'

// What users may do a few times a day, as far as their own records tell of it.

/** How often a user has refreshed the photo wall today. */
export function refreshesToday({ db, now }: Work, { id }: User) {
  const wall = db.select().from(photo_walls).where(eq(photo_walls.user_id, id)).get()
  return wall?.day === startOfDay(now) ? wall.refreshes : 0
}

/** How many paper notes a user may still throw today. */
export function notesLeft({ db, now }: Work, { id }: User) {
  const today = and(eq(paper_notes.user_id, id), gte(paper_notes.created_at, startOfDay(now)))
  return Math.max(0, NOTES_A_DAY - countOf(db, paper_notes, today))
}
