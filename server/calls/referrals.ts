import { and, desc, eq, sql } from 'drizzle-orm'
import { NoticeKind } from '#contract/notice'
import { referralCalls, type RelatedUser } from '#contract/referrals'
import { accepted, Refusal } from '../answer'
import type { Database } from '../database'
import { countOf, pageOf } from '../queries'
import { expectUser, isNamed, userById } from '../rules/account/accounts'
import { notify } from '../rules/notices'
import { isBlocked } from '../rules/people/blocks'
import { listedUser } from '../rules/people/profiles'
import { serve } from '../serve'
import { type User, users } from '../tables/users'

export const referrals = serve(referralCalls, {
  'ucenter/myrecommend': ({ db, user }, { keywords, ...paging }) => {
    const rows = db
      .select()
      .from(users)
      .where(and(eq(users.referrer_id, user.id), eq(users.closed_at, 0), isNamed(keywords)))
      .orderBy(desc(users.id))
    const page = pageOf(db, rows, paging)
    return { ...page, data: page.data.map(relatedUser) }
  },

  // Nothing is paid for them so far.
  'ucenter/myreferrals': ({ db, user }) => ({
    money: 0,
    count: countOf(db, users, and(eq(users.referrer_id, user.id), eq(users.closed_at, 0))),
  }),

  'zuser/toplevel': ({ db, user }) => (user.referrer_id ? relatedUser(userById(db, user.referrer_id)) : ''),

  'zuser/settoplevel': (work, { parent_id }) => {
    const { db, user } = work
    if (!/^\s*\d+\s*$/.test(parent_id)) throw new Refusal('请输入推荐人的用户ID')
    const referrer = expectUser(db, Number(parent_id))
    // The phone asks again when an answer was lost.
    if (user.referrer_id !== referrer.id) {
      if (user.referrer_id) throw new Refusal('推荐人只能设置一次且不可再修改!')
      if (referrer.id === user.id) throw new Refusal('不能设置自己为推荐人！')
      if (isBroughtBy(db, referrer, user)) throw new Refusal('Ta是由你推荐来的，不能设置为你的推荐人！')
      if (isBlocked(db, { by: referrer, other: user })) throw new Refusal('对方不接受你的设置')
      db.update(users).set({ referrer_id: referrer.id }).where(eq(users.id, user.id)).run()
      notify(work, referrer.id, { classify: NoticeKind.referral, by: user, memo: '把你设为了推荐人' })
    }
    return accepted('推荐人设置成功')
  },
})

const relatedUser = (user: User): RelatedUser => ({
  ...listedUser(user),
  area: user.sets.is_hide_area ? '' : user.area_name,
})

/** Whether somebody came here through another one, if only by way of others. */
function isBroughtBy(db: Database, somebody: User, other: User) {
  const { found } = db.get<{ found: number }>(sql`
    with recursive above(id) as (
      select ${somebody.referrer_id} union select referrer_id from ${users} join above using (id)
    )
    select ${other.id} in (select id from above where id is not null) as found`)
  return found === 1
}
