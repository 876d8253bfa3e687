import { z } from 'zod'
import { call } from './call'
import { nested, text, whole } from './fields'
import { educationArray, incomeArray, marriageArray, SHORTEST, TALLEST } from './matchmakingProfile'
import { voiceClip } from './upload'

/** A place in one of the lists. */
const place = (list: string[]) => whole.refine((at) => list[at])

const form = {
  delisting_name: text.max(20, '称呼最多20个字!'),
  delisting_duties: text.max(20, '职务最多20个字!'),
  delisting_bio: text.max(50, '个性签名最多50个字!'),
  delisting_describe: text.max(500, '自我介绍最多500个字!'),
  delisting_marriage: place(marriageArray),
  delisting_height: whole.pipe(z.int().min(SHORTEST).max(TALLEST)),
  delisting_education: place(educationArray),
  delisting_income: place(incomeArray),
  delisting_area_code: text,
  delisting_address: text,
  delisting_province_name: text,
  delisting_city_name: text,
  delisting_area_name: text,
}

export const matchmakingCalls = {
  'ucenter/changedelistingportrait': call<null>()({ delisting_portrait: text.min(1) }),
  'ucenter/adddelisting': call<null>()({ ...form, delisting_sound: nested(voiceClip) }),
}
