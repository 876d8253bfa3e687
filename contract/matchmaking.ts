import { z } from 'zod'
import { call } from './call'
import { nested, text, whole } from './fields'
import type { JsonText } from './jsonText'
import { type VoiceClip, voiceClip } from './upload'

// Records hold places in these lists.
export const marriageArray = ['未婚', '已婚', '离异']
export const educationArray = ['高中', '大专', '本科', '硕士', '博士', '院士']
export const incomeArray = [
  '5000以下',
  '5000~7000',
  '7000~10000',
  '10000~15000',
  '15000~20000',
  '20000~30000',
  '30000~50000',
  '50000~100000',
  '10万+',
]

const place = (list: string[]) =>
  whole.pipe(
    z
      .int()
      .min(0)
      .max(list.length - 1),
  )

export const SHORTEST = 100
export const TALLEST = 250

const form = {
  /** The form of address. */
  delisting_name: text.max(20, '称呼最多20个字!'),
  delisting_duties: text.max(20, '职务最多20个字!'),
  delisting_bio: text.max(50, '个性签名最多50个字!'),
  delisting_describe: text.max(500, '自我介绍最多500个字!'),
  delisting_marriage: place(marriageArray),
  /** In centimetres. */
  delisting_height: whole.pipe(z.int().min(SHORTEST).max(TALLEST)),
  delisting_education: place(educationArray),
  delisting_income: place(incomeArray),
  delisting_area_code: text,
  delisting_address: text,
  delisting_province_name: text,
  delisting_city_name: text,
  delisting_area_name: text,
}

export type MatchmakingForm = z.infer<z.ZodObject<typeof form>>

/** How a user presents themselves to those who look for a partner. */
export interface Matchmaking extends MatchmakingForm {
  /** A path in the bucket; empty without one. */
  delisting_portrait: string
  delisting_sound: JsonText<VoiceClip>
}

/** What is missing in a form, in the order of the page. The interests are those of the general profile. */
export function matchmakingRefusal(
  profile: Omit<MatchmakingForm, 'delisting_sound'> & { delisting_sound: unknown; interest_arr: string },
) {
  const { delisting_bio, delisting_describe, interest_arr } = profile
  if (!profile.delisting_sound) return '请输入声音!'
  if (!interest_arr || interest_arr === '[]') return '请选择兴趣!'
  if (!profile.delisting_address) return '请选择位置!'
  if (!profile.delisting_name.trim()) return '缺少称呼!'
  if (!profile.delisting_duties.trim()) return '缺少职务!'
  if (delisting_bio.trim().length < 2 || delisting_describe.trim().length < 4) return '宣言填写不正确!'
}

export const matchmakingCalls = {
  'ucenter/changedelistingportrait': call<null>()({ delisting_portrait: text.min(1) }),
  'ucenter/adddelisting': call<null>()({ ...form, delisting_sound: nested(voiceClip) }),
}
