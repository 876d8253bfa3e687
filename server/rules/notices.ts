import type { NoticeKind } from '#contract/notice'
import type { Work } from '../database'
import { notices } from '../tables/notices'

interface Told {
  classify: (typeof NoticeKind)[keyof typeof NoticeKind]
  memo: string
  /** Names what may happen again but is told once: "follow:3:17". */
  event?: string
}

/** Adds to what a user finds among the notices of the message centre. */
export function notify({ db, now }: Work, user_id: number, told: Told) {
  db.insert(notices)
    .values({ ...told, user_id, createtime: now })
    .onConflictDoNothing()
    .run()
}
