import { z } from 'zod'
import { call } from './call'
import { flag, region, text, whole } from './fields'

const gender = whole.pipe(z.int().min(0).max(2))

export const profileCalls = {
  /** One field at a time. */
  'ucenter/infochange': call<null>()(
    { gender },
    { birthday: z.iso.date('日期不正确').max(10) },
    { bio: text.max(200, '个性签名最多200个字！') },
  ),
  'ucenter/changeavatar': call<null>()({ avatar_url: text.min(1) }),
  'ucenter/changecenterbj': call<null>()({ personal_center_bj: text.min(1) }),
  'ucenter/setuserarea': call<null>()(region),
  /** Applies for the management of a region. */
  'ucenter/areamanage': call<null>()({ area_code: text }),

  /** Suggests names, which suit a gender where one is given. */
  'ucenter/getnickname': call<{ data: { name: string }[] }>()({ gender: gender.default(0) }),
  'ucenter/changename': call<null>()({ name: text }),

  /** The bound number, enciphered, and how often it may still be changed this month. */
  'ucenter/getmobile': call<{ mobile: string; count: number }>()({}),
  'user/changemobile': call<null>()({ mobile: text, captcha: text }),

  /** Asks for what a rewarded video has earned, `type` 1, or says that it was closed early. */
  'uniad/overad': call<null>()({ code: text, type: flag }),
}
