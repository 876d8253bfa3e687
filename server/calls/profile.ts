import { eq } from 'drizzle-orm'
import { nicknameRefusal } from '#contract/nickname'
import { profileCalls } from '#contract/profile'
import { accepted, Refusal } from '../answer'
import { dateOf } from '../clock'
import { bucketPlaceOf } from '../media/addresses'
import { redeemVideo } from '../outside/ads'
import { changeMobile } from '../rules/account/mobiles'
import { suggestNames } from '../rules/nicknames'
import { encipher } from '../rules/account/passwords'
import { changesLeft, countChange } from '../rules/profileChanges'
import { applyForRegion, expectRegion } from '../rules/regions'
import { rewardVideo } from '../rules/stars/stars'
import { type Context, serve } from '../serve'
import { type User, users } from '../tables/users'

/** What a rewarded video earns, by the `code` that it was watched for. */
const rewards = new Map<string, (context: Context) => void>([
  [
    'change_name',
    (context) => change(context, { nickname_free_count: context.user.nickname_free_count + 1 }),
  ],
  ['get_stars_score', (context) => rewardVideo(context, context.user)],
])

// A change that is there already counts nothing: the phone asks again when an answer was lost.
export const profile = serve(profileCalls, {
  'ucenter/infochange': (context, { gender, birthday, bio }) => {
    if (birthday && (birthday < '1900' || birthday > dateOf(context.now))) throw new Refusal('日期不正确')
    if (bio !== undefined && bio !== context.user.bio) countChange(context, context.user, 'bio')
    change(context, { gender, birthday, bio })
    return accepted('修改成功')
  },

  'ucenter/changeavatar': (context, { avatar_url }) =>
    change(context, { avatar: bucketPlaceOf(avatar_url, context.origin) }),

  'ucenter/changecenterbj': (context, { personal_center_bj }) =>
    change(context, { personal_center_bj: bucketPlaceOf(personal_center_bj, context.origin) }),

  'ucenter/setuserarea': (context, { area_code }) => change(context, expectRegion(area_code)),

  'ucenter/areamanage': (context, { area_code }) => {
    applyForRegion(context, context.user, area_code)
    return accepted('申请已提交，请等待审核！')
  },

  'ucenter/getnickname': (_, { gender }) => ({ data: suggestNames(gender).map((name) => ({ name })) }),

  'ucenter/changename': (context, { name }) => {
    const { nickname, nickname_free_count } = context.user
    const refusal = nicknameRefusal(name)
    if (refusal) throw new Refusal(refusal)
    if (name === nickname) return
    if (!nickname_free_count) throw new Refusal('修改昵称的次数已用完！')
    change(context, { nickname: name, nickname_free_count: nickname_free_count - 1 })
  },

  'ucenter/getmobile': (context) => ({
    mobile: encipher(context.user.mobile ?? ''),
    count: changesLeft(context, context.user, 'mobile'),
  }),

  'user/changemobile': (context, { mobile, captcha }) =>
    changeMobile(context, mobile, 'changemobile', captcha),

  'uniad/overad': (context, { code, type }) => {
    const reward = rewards.get(code)
    if (!reward || !type || !redeemVideo(context, context.user.waste_id, code))
      throw new Refusal('看完视频才能获得奖励')
    reward(context)
  },
})

function change({ db, user }: Context, changed: Partial<User>) {
  db.update(users).set(changed).where(eq(users.id, user.id)).run()
}
