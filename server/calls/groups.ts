import { and, desc, eq, inArray, type SQL, sql } from 'drizzle-orm'
import { groupRefusal } from '#contract/groupForm'
import { groupCalls } from '#contract/groups'
import { regionOf } from '#contract/regions'
import { isBlank } from '#contract/titles'
import { accepted, Refusal } from '../answer'
import { countUse, hasCounted } from '../limits'
import { bucketPlaceOf } from '../media/addresses'
import { beginsWith, pageOf } from '../queries'
import { expectUser } from '../rules/account/accounts'
import {
  changeMember,
  chatSettings,
  countApproaches,
  findGroup,
  isMemberOf,
  membership,
} from '../rules/chat/conversations'
import {
  createGroup,
  groupRecord,
  expectGroup,
  expectGroupOf,
  expectOwnGroup,
  inviteToGroup,
  joinGroup,
  leaveGroup,
} from '../rules/groups'
import { once } from '../rules/money/purchases'
import { type Context, serve } from '../serve'
import { type Crowd, crowd_endings, crowd_labels as labels, crowds as crowdTable } from '../tables/groups'
import { moods } from '../tables/moods'
import type { User } from '../tables/users'

/** What lists show of a description, which may be long. */
const beginning = sql<string>`substr(${crowdTable.crowd_describe}, 1, 50)`.as('crowd_describe')

export const groups = serve(groupCalls, {
  'letter/createcrowd': (context, { purchase_id, ...sent }) => {
    const { db } = context
    const form = { ...sent, title: sent.title.trim(), describe: sent.describe.trim() }
    const refused = groupRefusal(form)
    if (refused) throw new Refusal(refused)
    if (!regionOf(form.area_code)) throw new Refusal('请选择群的地区!')
    const labels = form.label_ids.map(
      ({ id }) => db.select().from(moods).where(eq(moods.id, id)).get()?.title,
    )
    if (labels.includes(undefined)) throw new Refusal('标签不存在或已被删除')

    once(context, purchase_id, () => {
      countUse({ crowds: context.user.id })
      const { session_code } = createGroup(context, context.user, {
        crowd_name: form.title,
        crowd_logo: 'play/crowd-logo.jpg',
        crowd_labels: JSON.stringify([...new Set(labels)].map((title) => ({ title }))),
        crowd_describe: form.describe,
        area_code: form.area_code,
      })
      return session_code
    })
    return accepted('群聊创建成功')
  },

  'letter/crowdlist': ({ db }, { mood_id, keyword, crowd_code, heat, ...paging }) => {
    const { session_code, crowd_name, crowd_labels, crowd_logo, area_code } = crowdTable
    const labelled = db
      .select({ session_code: labels.session_code })
      .from(labels)
      .innerJoin(moods, eq(moods.title, labels.title))
      .where(eq(moods.id, mood_id))
    const named = db
      .select({ session_code: crowd_endings.session_code })
      .from(crowd_endings)
      .where(beginsWith(crowd_endings.ending, sql`lower(${keyword})`))
    const where = and(
      mood_id ? inArray(session_code, labelled) : undefined,
      keyword ? inArray(session_code, named) : undefined,
      crowd_code ? eq(area_code, crowd_code) : undefined,
    )
    const orders: Record<number, SQL> = { 1: desc(crowdTable.newest), 2: desc(crowdTable.written) }
    const listed = db
      .select({
        crowd_session_code: session_code,
        crowd_name,
        crowd_labels,
        crowd_logo,
        crowd_describe: beginning,
      })
      .from(crowdTable)
      .where(where)
      .orderBy(orders[Number(heat)] ?? desc(session_code), desc(session_code))
    return pageOf(db, listed, paging)
  },

  'letter/crowdinfo': ({ db, user }, { session_code }) => {
    const record = groupRecord(db, expectGroup(db, session_code))
    if (!isMemberOf(db, user, session_code)) return record
    const user_set = chatSettings(db, user)
    const initiate_disturb = Number(user_set.chat_disturb.includes(session_code))
    return { ...record, now_user: { initiate_disturb }, user_set }
  },

  'letter/joincrowd': (context, { session_code }) => {
    const { db, user } = context
    const crowd = expectGroup(db, session_code)
    if (isMemberOf(db, user, session_code)) {
      // Perhaps they have deleted the chat from their list.
      changeMember(db, membership(db, user, session_code), { removed_up_to: 0 })
      return accepted('你已在该群聊中，可从消息里打开')
    }
    countUse({ joins: user.id })
    joinGroup(context, user, crowd)
    return accepted('加入成功')
  },

  'letter/invitecrowd': (context, { session_code, ids }) => {
    const { db, user } = context
    expectGroupOf(db, user, session_code)
    const crowd = expectGroup(db, session_code)
    const invited = [...new Set(ids)]
      .map((id) => expectUser(db, id))
      .filter((other) => !isMemberOf(db, other, session_code))
    if (!invited.length) throw new Refusal('你选择的好友已在群聊中')
    // One friend in youth mode doesn't keep the others from their invitation.
    const reached = invited.filter(({ young_type }) => !young_type)
    if (!reached.length) throw new Refusal('对方已设置未成年保护,不允许发送内容!')
    countApproaches(db, user, reached)
    countUse({ crowdInvitations: user.id }, reached.length)
    // Nor does one who has been invited too often. Whoever names nobody else hears how long to wait.
    const useOf = ({ id }: User) => ({ repeatedInvitations: `${user.id} ${id}` })
    const others = reached.filter((other) => hasCounted(useOf(other)))
    if (!others.length) countUse(useOf(reached[0]!))
    for (const other of others) inviteToGroup(context, user, crowd, other)
    return accepted('邀请已发送')
  },

  // Whoever asks again, because the answer was lost, is out all the same.
  'letter/outmycrowd': (context, { session_code }) => {
    const { db, user } = context
    const crowd = findGroup(db, { session_code })
    if (crowd && isMemberOf(db, user, session_code)) leaveGroup(context, user, crowd)
    return accepted('你已退出群聊')
  },

  'letter/kickoutcrowd': (context, { session_code, obj_waste_id }) => {
    const { db, user } = context
    const crowd = expectOwnGroup(db, user, session_code)
    const other = expectUser(db, obj_waste_id)
    if (other.id === user.id) throw new Refusal('不能移除自己')
    if (!isMemberOf(db, other, session_code)) return accepted('该用户已不在群聊中')
    leaveGroup(context, other, crowd)
    return accepted('已移出群聊')
  },

  'letter/crowdlogo': (context, { session_code, crowd_logo }) =>
    change(context, session_code, { crowd_logo: bucketPlaceOf(crowd_logo, context.origin) }),

  'letter/crowddescribe': (context, { session_code, crowd_describe }) => {
    if (isBlank(crowd_describe)) throw new Refusal('描述中存在不支持的表情字符!')
    return change(context, session_code, { crowd_describe: crowd_describe.trim() })
  },
})

function change({ db, user }: Context, session_code: number, changed: Partial<Crowd>) {
  expectOwnGroup(db, user, session_code)
  db.update(crowdTable).set(changed).where(eq(crowdTable.session_code, session_code)).run()
  return accepted('设置成功')
}
