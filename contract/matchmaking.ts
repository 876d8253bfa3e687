import { z } from 'zod'
import { call, type PagedData } from './call'
import { nested, paging, prose, text, whole } from './fields'
import {
  educationArray,
  incomeArray,
  marriageArray,
  type Matchmaking,
  SHORTEST,
  TALLEST,
} from './matchmakingProfile'
import { yes } from './shop/fields'
import { voiceClip } from './upload'
import type { PublicProfile } from './user'

/** A place in one of the lists. */
const place = (list: string[]) => whole.refine((at) => list[at])

const form = {
  delisting_name: text.max(20, '称呼最多20个字！'),
  delisting_duties: text.max(20, '职务最多20个字！'),
  delisting_bio: text.max(50, '个性签名最多50个字！'),
  delisting_describe: prose.max(500, '自我介绍最多500个字！'),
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

/** Somebody who looks for a partner, as the dating list has them. */
export interface Partner extends Matchmaking, Pick<PublicProfile, 'waste_id' | 'nickname' | 'avatar'> {
  /** "2000-01-31"; empty when not given. */
  birthday: string
}

/** "1997-05-01" */
const date = text.regex(/^\d{4}-\d\d-\d\d$/)

export const matchmakingCalls = {
  /**
   * Those who look for a partner, the newest first. Of ages and heights the `end_…` is the lower bound and the `start_…`
   * the upper one; a `start_…` alone is the lower bound. Ages are given by the birthday of whoever turns so old today.
   */
  'ucenter/delistinglist': call<PagedData<Partner>>()({
    ...paging,
    total: whole.optional(),
    keyword: text.default(''),
    area_code: text.default(''),
    /** As in the records: 0 not given, 1 female, 2 male. */
    gender: whole.optional(),
    start_year: date.optional(),
    end_year: date.optional(),
    start_height: whole.optional(),
    end_height: whole.optional(),
    delisting_marriage: whole.optional(),
    delisting_education: whole.optional(),
    delisting_income: whole.optional(),
    /** The page sends all that it holds. The server knows the names of a region by its code. */
    load: yes,
    delisting_address: text.optional(),
    province_name: text.optional(),
    city_name: text.optional(),
    area_name: text.optional(),
  }),
  'ucenter/changedelistingportrait': call<null>()({ delisting_portrait: text.min(1) }),
  'ucenter/adddelisting': call<null>()({ ...form, delisting_sound: nested(voiceClip) }),
}
