import { and, asc, desc, eq, inArray, isNotNull, sql } from 'drizzle-orm'
import { unionAll } from 'drizzle-orm/sqlite-core'
import { Commented } from '#contract/comment'
import { Mark } from '#contract/marks'
import { noticeCalls } from '#contract/notice'
import { countOf, pageOf } from '../queries'
import { nameFor, person, userByNumber } from '../rules/account/accounts'
import { coins } from '../rules/money/ledger'
import { push } from '../rules/push'
import { type Context, serve } from '../serve'
import { announcements } from '../tables/announcements'
import { comment_likes, comments } from '../tables/comments'
import { gift_records, gifts } from '../tables/gifts'
import { marks } from '../tables/marks'
import { notices } from '../tables/notices'
import { recharges } from '../tables/recharges'
import { type User, users } from '../tables/users'
import { withdrawals } from '../tables/withdrawals'

export const notice = serve(noticeCalls, {
  'notice/notifynumber': ({ db, user }) =>
    countOf(db, notices, and(eq(notices.user_id, user.id), eq(notices.click_num, 0))),

  'notice/mynotice': ({ db, user }, paging) => {
    const { id, classify, memo, click_num, createtime } = notices
    const rows = db
      .select({ notice: { id, classify, memo, click_num, createtime }, by: users })
      .from(notices)
      .leftJoin(users, eq(users.id, notices.by_id))
      .where(eq(notices.user_id, user.id))
      .orderBy(desc(notices.createtime), desc(notices.id))
    const page = pageOf(db, rows, paging)
    const data = page.data.map(({ notice, by }) => ({
      ...notice,
      memo: (by ? nameFor(user, person(by)) : '') + notice.memo,
    }))
    return { ...page, data }
  },

  'notice/clicknum': ({ db, user }, { notice_id }) => {
    db.update(notices)
      .set({ click_num: sql`${notices.click_num} + 1` })
      .where(and(eq(notices.id, notice_id), eq(notices.user_id, user.id)))
      .run()
  },

  'notice/mycomment': ({ db, user }, paging) => {
    const { id, use_type, target_id, createtime } = comments
    const rows = db
      .select({ id, use_type, article_id: target_id, createtime })
      .from(comments)
      .where(eq(comments.user_id, user.id))
      .orderBy(desc(createtime), desc(id))
    return pageOf(db, rows, paging)
  },

  'notice/myfavorite': ({ db, user }, paging) => {
    const things = db
      .select({
        classify: sql<number>`${marks.classify}`.as('classify'),
        article_id: sql<number>`${marks.target_id}`.as('article_id'),
        createtime: sql<number>`${marks.created_at}`.as('createtime'),
      })
      .from(marks)
      .where(and(eq(marks.user_id, user.id), inArray(marks.classify, likes)))
    const remarks = db
      .select({
        classify: sql<number>`iif(${comments.use_type} = ${Commented.map}, 7, 3)`.as('classify'),
        article_id: sql<number>`${comments.id}`.as('article_id'),
        // None is older than its comment: the times of the oldest likes are unknown.
        createtime: sql<number>`max(${comment_likes.created_at}, ${comments.createtime})`.as('createtime'),
      })
      .from(comment_likes)
      .innerJoin(comments, eq(comments.id, comment_likes.comment_id))
      .where(eq(comment_likes.user_id, user.id))
    const all = unionAll(things, remarks).as('all_likes')
    const rows = db.select().from(all).orderBy(desc(all.createtime), asc(all.classify), desc(all.article_id))
    return pageOf(db, rows, paging)
  },

  'notice/noticepush': (context, { code, chat_obj_waste_id }) => {
    const receiver = userByNumber(context.db, chat_obj_waste_id)
    const event = receiver && Object.hasOwn(events, code) && events[code]?.(context, receiver)
    if (!event) return
    const { changes } = context.db
      .insert(announcements)
      .values({ code, event_id: event.id })
      .onConflictDoNothing()
      .run()
    const { title, content, url } = event
    if (changes) push(context, receiver, { title, content, payload: { event: 2, url } })
  },
})

interface Event {
  id: string
  title: string
  content: string
  url: string
}

/** Finds the caller's latest deed of a kind that concerns the receiver. */
const events: Record<string, (context: Context, receiver: User) => Event | undefined> = {
  user_get_gift({ db, user }, receiver) {
    const given = db
      .select({ id: gift_records.id, number: gift_records.number, title: gifts.title })
      .from(gift_records)
      .innerJoin(gifts, eq(gifts.gift_id, gift_records.gift_id))
      .where(and(eq(gift_records.giver_id, user.id), eq(gift_records.receiver_id, receiver.id)))
      .orderBy(desc(gift_records.id))
      .limit(1)
      .get()
    return (
      given && {
        id: String(given.id),
        title: '收到新礼物',
        content: `${nameFor(receiver, person(user))}送给你${given.title}X${given.number}`,
        url: '/pages/user/user',
      }
    )
  },

  user_recharge({ db, user }, receiver) {
    if (receiver.id !== user.id) return
    const paid = db
      .select()
      .from(recharges)
      .where(and(eq(recharges.user_id, user.id), isNotNull(recharges.paid_at)))
      .orderBy(desc(recharges.paid_at))
      .limit(1)
      .get()
    return (
      paid && {
        id: paid.trade_no,
        title: '用户充值成功!',
        content: `${coins(paid.money)}已到${paid.receiver_id === user.id ? '账' : 'Ta的账户'}`,
        url: '/pages/user/wallet',
      }
    )
  },

  user_tixian({ db, user }, receiver) {
    if (receiver.id !== user.id) return
    const asked = db
      .select()
      .from(withdrawals)
      .where(eq(withdrawals.user_id, user.id))
      .orderBy(desc(withdrawals.id))
      .limit(1)
      .get()
    return (
      asked && {
        id: asked.trade_no,
        title: asked.title,
        content: `你已申请提现${asked.money / 100}元，审核通过后到账`,
        url: '/pages/user/wallet',
      }
    )
  },
}

/** What the message centre lists among the user's likes beside comments; collections are no likes. */
const likes = [Mark.likePost, Mark.likeMapMessage]
