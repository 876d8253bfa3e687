import { eq } from 'drizzle-orm'
import { mentorOrderCalls } from '#contract/mentorOrders'
import { OrderState } from '#contract/orderStates'
import { accepted, Refusal } from '../answer'
import { addressOf, bucketPlaceOf, jsonOf } from '../media/addresses'
import { nameOf, userById } from '../rules/account/accounts'
import { expectOrder, orderByCode, refuseOrder, takeStep } from '../rules/mentors/mentorOrders'
import { isOutdated, orderService } from '../rules/mentors/ordering'
import { once } from '../rules/money/purchases'
import { addTag, complain, deleteTag, rate } from '../rules/mentors/ratings'
import { serve } from '../serve'
import { games } from '../tables/games'

export const mentorOrders = serve(mentorOrderCalls, {
  'ucenter/payedmentor': (work, { purchase_id, ...wish }) => {
    const order = () => orderService(work, work.user, wish)
    const order_code = once(work, purchase_id, order, (begun) => isOutdated(work.db, begun, wish))
    // The phone asks again once a payment app has been paid, or when it has lost an answer.
    const { state } = orderByCode(work.db, order_code) ?? {}
    if (state === undefined) throw new Refusal('这个编号属于另一笔购买')
    if (state === OrderState.cancelled) throw new Refusal('订单已取消，金额在你的星币余额里')
    return state === OrderState.unpaid ? order_code : accepted('下单成功，请等待导师接单', '')
  },

  'ucenter/orderinfo': ({ db, user, origin }, { order_code }) => {
    const order = expectOrder(db, user, order_code)
    const { state, type, number, pay_money, pay_type, remark, discribe, multi_media, category_id } = order
    const mentor = userById(db, order.mentor_id)
    const { id, title, cate_logo, card_bj } = db.select().from(games).where(eq(games.id, category_id)).get()!
    const { waste_id, avatar, gender } = mentor
    return {
      order_code,
      state,
      type,
      number,
      pay_type,
      remark,
      discribe,
      pay_money: pay_money / 100,
      multi_media: multi_media && jsonOf(JSON.parse(multi_media), addressOf, origin),
      technical_average_score: order.technical_average_score ?? 0,
      service_average_score: order.service_average_score ?? 0,
      sound_average_score: order.sound_average_score ?? 0,
      card: {
        category_id,
        category: { id, title, cate_logo, card_bj },
        userinfo: { waste_id, nickname: nameOf(mentor), avatar, gender },
      },
    }
  },

  'ucenter/acceptorder': (work, { order_code }) => {
    takeStep(work, work.user, order_code, 'accept')
    return accepted('已接单')
  },

  'ucenter/refuseorder': (work, { order_code, refuse_order_resion: reason, refuse_user }) => {
    refuseOrder(work, work.user, order_code, { reason, forever: refuse_user === 1 })
    return accepted('已拒绝')
  },

  'ucenter/cancelorder': (work, { order_code }) => {
    takeStep(work, work.user, order_code, 'cancel')
    return accepted('已取消，金额已退回')
  },

  'ucenter/completeorder': (work, { order_code }) => {
    takeStep(work, work.user, order_code, 'complete')
    return accepted('订单已完成，给导师一个评价吧~')
  },

  'ucenter/evaluate': (work, { order_code, complaint, evaluate: tags, discribe, multi_media, ...scores }) => {
    if (!complaint) {
      rate(work, work.user, order_code, { tags, ...scores })
      return accepted('评价成功')
    }
    const media = multi_media.length ? jsonOf(multi_media, bucketPlaceOf, work.origin) : ''
    complain(work, work.user, order_code, { discribe, multi_media: media })
    return accepted('投诉已提交，请等待处理')
  },

  'ucenter/addattr': ({ db, user }, { order_code, type, attrValue }) => {
    addTag(db, user, order_code, { type, title: attrValue.trim() })
    return accepted('添加成功')
  },

  'ucenter/delattr': ({ db, user }, { attr_id }) => {
    deleteTag(db, user, attr_id)
    return accepted('删除成功')
  },
})
