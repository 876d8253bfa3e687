import { and, eq, gte } from 'drizzle-orm'
import { Refusal } from '../answer'
import { startOfMonth } from '../clock'
import type { Work } from '../database'
import { countOf } from '../queries'
import { profile_changes } from '../tables/profileChanges'
import type { User } from '../tables/users'

/** How often a month these may be changed, and how they are called. */
const limits = { bio: [10, '个性签名'], mobile: [3, '手机号'] } as const
type Field = keyof typeof limits

/** How often the user may still change a field this month. */
export function changesLeft({ db, now }: Work, user: User, field: Field) {
  const { user_id, changed_at } = profile_changes
  const made = and(eq(user_id, user.id), eq(profile_changes.field, field), gte(changed_at, startOfMonth(now)))
  return Math.max(0, limits[field][0] - countOf(db, profile_changes, made))
}

export function countChange(work: Work, user: User, field: Field) {
  if (!changesLeft(work, user, field)) throw new Refusal(`本月修改${limits[field][1]}的次数已用完!`)
  work.db.insert(profile_changes).values({ user_id: user.id, field, changed_at: work.now }).run()
}
