import { and, eq } from 'drizzle-orm'
import type { NoticeKind } from '#contract/notice'
import type { Work } from '../database'
import { countOf } from '../queries'
import { notices } from '../tables/notices'
import { type User, users } from '../tables/users'
import { tellOfMatter } from './push'

export interface Told {
  classify: (typeof NoticeKind)[keyof typeof NoticeKind]
  /** Whoever has done it is named by `by`, and the text goes on behind their name. */
  memo: string
  by?: User
  /** Names what may happen again but is told once: "follow:3:17". */
  event?: string
}

/** Adds to what a user finds among the notices of the message centre. A closed account gets none. */
export function notify(work: Work, user_id: number, { by, ...told }: Told) {
  const { db, now } = work
  const reader = and(eq(users.id, user_id), eq(users.closed_at, 0))
  if (!countOf(db, users, reader)) return
  const { changes } = db
    .insert(notices)
    .values({ ...told, by_id: by?.id, user_id, createtime: now })
    .onConflictDoNothing()
    .run()
  if (changes) tellOfMatter(work, [user_id])
}
