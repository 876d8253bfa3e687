import { desc, eq, gt, inArray, or } from 'drizzle-orm'
import { interestCalls } from '#contract/interests'
import { fromJson } from '#contract/jsonText'
import { interestRefusal } from '#contract/titles'
import type { Interest } from '#contract/user'
import { accepted, Refusal } from '../answer'
import { countUse } from '../limits'
import { countOf, idsOf } from '../queries'
import { serve } from '../serve'
import { interest_groups, interests as known } from '../tables/interests'
import { user_interests } from '../tables/userInterests'
import { users } from '../tables/users'

/** So many of those that users have added are offered to all; everybody also finds their own. */
const NEWEST = 100

export const interests = serve(interestCalls, {
  'ucenter/interestlist': ({ db, user }) => {
    const own = db
      .select({ id: user_interests.interest_id })
      .from(user_interests)
      .where(eq(user_interests.user_id, user.id))
    const newest = db
      .select({ id: known.id })
      .from(known)
      .where(gt(known.added_at, 0))
      .orderBy(desc(known.added_at), desc(known.id))
      .limit(NEWEST)
    const offered = db
      .select()
      .from(known)
      .where(or(eq(known.added_at, 0), inArray(known.id, newest), inArray(known.id, own)))
      .orderBy(known.id)
      .all()
    const groups = db.select().from(interest_groups).orderBy(interest_groups.id).all()
    return groups.map((group) => ({
      ...group,
      childs: offered.filter(({ group_id }) => group_id === group.id).map(({ id, title }) => ({ id, title })),
    }))
  },

  'ucenter/addinterest': ({ db, user, now }, { pid, title }) => {
    const wanted = title.trim()
    const refused = interestRefusal(wanted)
    if (refused) throw new Refusal(refused)
    if (!countOf(db, interest_groups, eq(interest_groups.id, pid))) throw new Refusal('兴趣分组不存在')
    countUse({ titles: user.id })
    db.insert(known)
      .values({ group_id: pid, title: wanted, added_at: now })
      // Somebody has added it before: it is among the newest again.
      .onConflictDoUpdate({
        target: [known.group_id, known.title],
        set: { added_at: now },
        setWhere: gt(known.added_at, 0),
      })
      .run()
  },

  'ucenter/adduserinterest': ({ db, user }, { interest }) => {
    const ids = [...new Set(idsOf(interest))]
    if (!ids.length) throw new Refusal('请选择兴趣!')
    const { id, title } = known
    const there: Interest[] = db.select({ id, title }).from(known).where(inArray(id, ids)).all()
    // What the user has had from earlier on stays as it is.
    const byId = new Map(
      [...there, ...(fromJson<Interest[]>(user.interest_arr) ?? [])].map((one) => [one.id, one]),
    )
    const chosen = ids.map((id) => byId.get(id))
    if (chosen.includes(undefined)) throw new Refusal('兴趣标签不存在')
    db.update(users)
      .set({ interest_arr: JSON.stringify(chosen) })
      .where(eq(users.id, user.id))
      .run()
    return accepted('兴趣标签已保存')
  },
})
