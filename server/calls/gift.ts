import { and, asc, eq } from 'drizzle-orm'
import { Commented } from '#contract/comment'
import { giftCalls } from '#contract/gift'
import { Refusal } from '../answer'
import { pageOf } from '../queries'
import { expectUser } from '../rules/account/accounts'
import { expectCommented } from '../rules/comments'
import { conversationOf, countApproaches } from '../rules/chat/conversations'
import { expectGroupOf } from '../rules/groups'
import {
  type GiftChoice,
  giftFiles,
  giftScenes,
  givenAt,
  giveGift,
  giveOnce,
  giveOnProfile,
  giveToGroup,
  receivedGifts,
  waitingGifts,
} from '../rules/gifts'
import { type Context, serve } from '../serve'
import { gift_records, gifts } from '../tables/gifts'

export const gift = serve(giftCalls, {
  'gift/index': ({ db, origin }, { classify, ...paging }) => {
    const query = db
      .select()
      .from(gifts)
      .where(eq(gifts.classify, classify))
      .orderBy(asc(gifts.position), asc(gifts.gift_id))
    const page = pageOf(db, query, paging)
    const data = page.data.map(({ gift_id, title, price, buy_number, ...files }) => ({
      gift_id,
      classify,
      title,
      price: price / 100,
      buy_number,
      ...giftFiles(files, origin),
    }))
    return { ...page, data }
  },

  'gift/viewuserbrushgifts': (work, { obj_waste_id, purchase_id, gift_id, number }) =>
    giveOnce(work, purchase_id, () =>
      giveOnProfile(work, work.user, expectUser(work.db, obj_waste_id), { gift_id, number }),
    ),

  'gift/chatboxbrushgifts': (work, { obj_waste_id, purchase_id, gift_id, number }) =>
    giveOnce(work, purchase_id, () => {
      const to = expectUser(work.db, obj_waste_id)
      countApproaches(work.db, work.user, [to])
      const scene_id = String(conversationOf(work.db, work.user, to) ?? '')
      return giveGift(work, { from: work.user, to, gift_id, number, scene: giftScenes.chat, scene_id }).id
    }),

  'gift/crowdbrushgifts': (work, { scene_id, purchase_id, gift_id, number }) =>
    giveOnce(work, purchase_id, () => {
      expectGroupOf(work.db, work.user, scene_id)
      return giveToGroup(work, work.user, scene_id, { gift_id, number })
    }),

  'gift/articlebrushgifts': (context, gift) =>
    giveToAuthor(context, gift, { scene: giftScenes.post, use_type: Commented.post }),
  'gift/videobrushgifts': (context, gift) =>
    giveToAuthor(context, gift, { scene: giftScenes.video, use_type: Commented.video }),

  'ucenter/viewgift': (context, paging) => waitingGifts(context, paging),
  'ucenter/viewchatgift': (context, { session_code, ...paging }) =>
    waitingGifts(context, paging, givenAt(giftScenes.chat, session_code)),
  'ucenter/viewarticlegift': (context, { article_id, ...paging }) =>
    waitingGifts(context, paging, givenAt(giftScenes.post, String(article_id))),
  'order/giftrecord': (context, { total: _, ...paging }) => receivedGifts(context, paging),

  'ucenter/viewgiftset': ({ db, user }, { gift_record_id }) => {
    const own = and(eq(gift_records.id, gift_record_id), eq(gift_records.receiver_id, user.id))
    const { changes } = db.update(gift_records).set({ viewed: true }).where(own).run()
    if (!changes) throw new Refusal('礼物不存在')
  },
})

interface Given extends GiftChoice {
  purchase_id: string
  /** The post or video. */
  scene_id: number
}

/** The phone also names a receiver, but whose work it is stands in the database. */
function giveToAuthor(
  context: Context,
  { purchase_id, scene_id, gift_id, number }: Given,
  { scene, use_type }: { scene: number; use_type: number },
) {
  return giveOnce(context, purchase_id, () => {
    const to = expectUser(context.db, expectCommented(context, use_type, scene_id).waste_id)
    return giveGift(context, { from: context.user, to, gift_id, number, scene, scene_id: String(scene_id) })
      .id
  })
}
