import { and, eq, inArray } from 'drizzle-orm'
import { NOTE_RECEIVERS, NoteReceiver } from '#contract/letter'
import { isBlank } from '#contract/titles'
import { Refusal } from '../answer'
import type { Work } from '../database'
import { idsFrom } from '../queries'
import { paper_notes } from '../tables/paperNotes'
import { type User, users } from '../tables/users'
import { openConversation } from './chat/conversations'
import { notesLeft } from './dailyUses'
import { anywhere, canMeet } from './people/people'
import { writeLetter } from './chat/writing'

const genders: Record<number, number> = { [NoteReceiver.women]: 1, [NoteReceiver.men]: 2 }

interface Note {
  paper: string
  /** The place of a GIF. */
  images: string
}

/** Throws a note to a few strangers, with each of whom it opens a conversation. */
export function throwNote(work: Work, user: User, type: number, note: Note) {
  const { db, now } = work
  if (isBlank(note.paper) && !note.images) throw new Refusal('不能发送空白消息')
  if (!notesLeft(work, user)) throw new Refusal('今日次数已用完!')

  const gender = type in genders ? eq(users.gender, genders[type]!) : undefined
  const found = idsFrom(db, anywhere(db), NOTE_RECEIVERS, users.id, and(canMeet(db, user), gender)!)
  if (!found.length) throw new Refusal('暂时没有人能收到纸条，换个发送对象试试')
  for (const other of db.select().from(users).where(inArray(users.id, found)).all())
    writeLetter(work, user, openConversation(work, user, other), note)
  return db
    .insert(paper_notes)
    .values({ user_id: user.id, created_at: now })
    .returning({ id: paper_notes.id })
    .get().id
}
