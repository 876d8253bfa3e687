import { and, desc, eq, isNotNull } from 'drizzle-orm'
import { noticeCalls } from '#contract/notice'
import { userByNumber } from '../rules/accounts'
import { push } from '../rules/push'
import { type Context, serve } from '../serve'
import { gift_records, gifts } from '../tables/gifts'
import { notices } from '../tables/notices'
import { recharges } from '../tables/recharges'
import type { User } from '../tables/users'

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
    const giver = user.nickname || user.nickname_wechat
    return (
      given && {
        id: String(given.id),
        title: '收到新礼物',
        content: `${giver}送给你${given.title}X${given.number}`,
        url: '/pages/user/user',
      }
    )
  },

  user_recharge({ db, user }, receiver) {
    const paid = db
      .select()
      .from(recharges)
      .where(
        and(
          eq(recharges.user_id, user.id),
          eq(recharges.receiver_id, receiver.id),
          isNotNull(recharges.paid_at),
        ),
      )
      .orderBy(desc(recharges.paid_at))
      .limit(1)
      .get()
    return (
      paid && {
        id: paid.trade_no,
        title: '充值成功',
        content: `${paid.money / 100}星币已到账`,
        url: '/pages/user/wallet',
      }
    )
  },
}

export const notice = serve(noticeCalls, {
  'notice/noticepush': (context, { code, chat_obj_waste_id }) => {
    const receiver = userByNumber(context.db, chat_obj_waste_id)
    const event = receiver && events[code]?.(context, receiver)
    if (!event) return null
    const { changes } = context.db
      .insert(notices)
      .values({ code, event_id: event.id })
      .onConflictDoNothing()
      .run()
    const { title, content, url } = event
    if (changes) push(context, receiver, { title, content, payload: { event: 2, url } })
    return null
  },
})
