import { matchmakingCalls } from '#contract/matchmaking'
import { matchmakingRefusal } from '#contract/matchmakingProfile'
import { accepted, Refusal } from '../answer'
import { bucketPlaceOf } from '../media/addresses'
import { matchmakingOf, saveMatchmaking } from '../rules/matchmaking/matchmaking'
import { partnerPage } from '../rules/matchmaking/partners'
import { placeByCode } from '../rules/regions'
import { serve } from '../serve'

export const matchmaking = serve(matchmakingCalls, {
  'ucenter/delistinglist': partnerPage,

  'ucenter/changedelistingportrait': ({ db, user, origin }, { delisting_portrait }) => {
    saveMatchmaking(db, user, { delisting_portrait: bucketPlaceOf(delisting_portrait, origin) })
  },

  'ucenter/adddelisting': ({ db, user, origin }, form) => {
    const { interest_arr } = user
    const region = placeByCode(form.delisting_area_code)
    const profile = {
      ...form,
      delisting_address: region?.address ?? '',
      delisting_province_name: region?.province_name ?? '',
      delisting_city_name: region?.city_name ?? '',
      delisting_area_name: region?.area_name ?? '',
    }
    const refusal = matchmakingRefusal({ ...profile, interest_arr })
    if (refusal) throw new Refusal(refusal)

    const { delisting_sound: sound } = form
    saveMatchmaking(db, user, {
      ...profile,
      delisting_sound: JSON.stringify({ ...sound, value: bucketPlaceOf(sound.value, origin) }),
    })
    const { delisting_portrait } = matchmakingOf(db, user)
    return accepted(delisting_portrait ? '提交成功' : '资料已保存，上传照片后才会展示给大家')
  },
})
