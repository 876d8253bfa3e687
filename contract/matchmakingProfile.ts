import type { JsonText } from './jsonText'
import type { VoiceClip } from './upload'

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

/** Heights in centimetres. */
export const SHORTEST = 100
export const TALLEST = 250

/** What the form holds, all but the voice. */
export interface MatchmakingForm {
  /** The form of address. */
  delisting_name: string
  delisting_duties: string
  delisting_bio: string
  delisting_describe: string
  delisting_marriage: number
  delisting_height: number
  delisting_education: number
  delisting_income: number
  delisting_area_code: string
  delisting_address: string
  delisting_province_name: string
  delisting_city_name: string
  delisting_area_name: string
}

/** How a user presents themselves to those who look for a partner. */
export interface Matchmaking extends MatchmakingForm {
  /** A path in the bucket; empty without one. */
  delisting_portrait: string
  delisting_sound: JsonText<VoiceClip>
}

/** What is missing in a form, in the order of the page. The interests are those of the general profile. */
export function matchmakingRefusal(
  profile: MatchmakingForm & { delisting_sound: unknown; interest_arr: string },
) {
  const { delisting_bio, delisting_describe, interest_arr } = profile
  if (!profile.delisting_sound) return '请输入声音!'
  if (!interest_arr || interest_arr === '[]') return '请选择兴趣!'
  if (!profile.delisting_address) return '请选择位置!'
  if (!profile.delisting_name.trim()) return '缺少称呼!'
  if (!profile.delisting_duties.trim()) return '缺少职务!'
  if (delisting_bio.trim().length < 2 || delisting_describe.trim().length < 4) return '宣言填写不正确!'
}
