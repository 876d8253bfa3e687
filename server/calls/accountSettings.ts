import { eq, sql } from 'drizzle-orm'
import type { Settings } from '#contract/user'
import { accountSettingCalls } from '#contract/accountSettings'
import { accepted } from '../answer'
import { bucketPlaceOf } from '../media/addresses'
import { closeAccount, lossesOf } from '../rules/account/closing'
import { identityOf, submitIdentity } from '../rules/account/identities'
import { settingsOf } from '../rules/people/profiles'
import { endYouthMode, startYouthMode } from '../rules/youth'
import { type Context, serve } from '../serve'
import { users } from '../tables/users'

export const accountSettings = serve(accountSettingCalls, {
  'zuser/getstting': ({ db, user }) => ({ ...defaults, ...settingsOf(user), ...identityOf(db, user.id) }),

  'zuser/setmessagepush': (context, { message_push }) => change(context, { message_push }),
  'zuser/setpersonalizedpush': (context, { personalized_push }) => change(context, { personalized_push }),
  'zuser/setpromptsound': (context, { prompt_sound }) => change(context, { prompt_sound }),
  'zuser/hidecard': (context, { hide_card }) => change(context, { is_hide_card: hide_card }),
  'zuser/hidetrends': (context, { hide_trends }) => change(context, { is_hide_trends: hide_trends }),
  'zuser/hidecare': (context, { hide_care }) => change(context, { is_hide_care_all: hide_care }),
  'zuser/hidearea': (context, { hide_area }) => change(context, { is_hide_area: hide_area }),
  'zuser/hidepersonality': (context, { hide_personality }) =>
    change(context, { is_hide_personality: hide_personality }),

  'zuser/authentication': (context, { card_name, card_number, front_card, back_card }) => {
    const photoAt = (place: string) => bucketPlaceOf(place, context.origin)
    const photos = { front_card: photoAt(front_card), back_card: photoAt(back_card) }
    submitIdentity(context, context.user, { card_name, card_number, ...photos })
    return accepted('提交成功，请等待审核')
  },

  'zuser/setyoung': (context, { value }) => {
    startYouthMode(context, value)
    return accepted('青少年模式已开启')
  },

  'zuser/closeyoung': (context, { value }) => {
    endYouthMode(context, value)
    return accepted('青少年模式已关闭')
  },

  'zuser/losses': (context) => lossesOf(context, context.user),

  'zuser/logoff': (context) => {
    closeAccount(context, context.user)
    return accepted('账号已注销')
  },
})

/** What holds until the user says otherwise. */
const defaults: Settings = {
  message_push: 1,
  personalized_push: 0,
  prompt_sound: 1,
  is_hide_card: 0,
  is_hide_trends: 0,
  is_hide_care_all: 0,
  is_hide_personality: 0,
  is_hide_area: 0,
}

function change({ db, user }: Context, changed: Partial<Settings>) {
  // Within the record as it is now: two switches may be on their way at once.
  db.update(users)
    .set({ sets: sql`json_patch(${users.sets}, ${JSON.stringify(changed)})` })
    .where(eq(users.id, user.id))
    .run()
  return accepted('设置成功')
}
