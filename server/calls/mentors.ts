import { and, eq } from 'drizzle-orm'
import type { Received } from '#contract/call'
import { mentorCalls } from '#contract/mentors'
import { accepted, Refusal } from '../answer'
import { bucketPlaceOf } from '../media/addresses'
import { mentorsOf } from '../rules/gameCards'
import { checkMobile, forCard, redeemCaptcha } from '../rules/account/captchas'
import { applyForMentor, editMentor, ownCard, payFee, savePhone } from '../rules/mentors/mentors'
import { type Context, serve } from '../serve'
import { rating_tags } from '../tables/mentors'
import { room_categories } from '../tables/rooms'
import { users } from '../tables/users'

export const mentors = serve(mentorCalls, {
  'ucenter/applymentorpayed': (context, { card_id }) => {
    payFee(context, context.user, card_id)
    return accepted('支付成功')
  },

  'ucenter/checkphone': ({ db, user }, { card_id, mobile }) => {
    checkMobile(mobile)
    ownCard(db, user, card_id)
  },

  'user/phoneright': (context, { card_id, mobile, event, captcha }) => {
    ownCard(context.db, context.user, card_id)
    redeemCaptcha(context, mobile, forCard(event, card_id), captcha)
    savePhone(context, card_id, mobile)
    return accepted('手机验证成功')
  },

  'ucenter/applymentor': (context, sent) => {
    applyForMentor(context, context.user, sent.card_id, profileIn(context, sent))
    return accepted('申请已提交，请等待审核')
  },

  'ucenter/editmentor': (context, sent) => {
    editMentor(context, context.user, sent.card_id, profileIn(context, sent))
    return accepted('导师资料已保存')
  },

  'mentor/homecatelist': (context, { category_id, ...paging }) => {
    const { db } = context
    const category = db.select().from(room_categories).where(eq(room_categories.id, category_id)).get()
    if (!category?.game_id) throw new Refusal('游戏不存在')
    return mentorsOf(context, category.game_id, paging)
  },

  'ucenter/attrinfo': ({ db }, { category_id, type = 0, code }) => {
    // All of them are asked for where they are counted, and there the deleted ones count too.
    const listed =
      code === 'all' ? undefined : and(eq(rating_tags.type, type), eq(rating_tags.deleted, false))
    const tags = db
      .select({ id: rating_tags.id, title: rating_tags.title, adder: users.waste_id })
      .from(rating_tags)
      .leftJoin(users, eq(users.id, rating_tags.add_user_id))
      .where(and(eq(rating_tags.category_id, category_id), listed))
      .orderBy(rating_tags.id)
      .all()
    return { data: tags.map(({ adder, ...tag }) => ({ ...tag, add_waste_id: adder ?? 0 })) }
  },
})

/** Takes a mentor's files from our bucket only. */
function profileIn(
  { origin }: Context,
  { mentor_sound, ...sent }: Received<(typeof mentorCalls)['ucenter/applymentor']>,
) {
  const placeOf = (address: string) => bucketPlaceOf(address, origin)
  return {
    mentor_logo: placeOf(sent.mentor_logo),
    mentor_describe: sent.mentor_describe,
    mentor_sound: { ...mentor_sound, value: placeOf(mentor_sound.value) },
    mentor_skill_image: sent.mentor_skill_image.map(placeOf),
  }
}
