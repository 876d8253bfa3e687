import { z } from 'zod'
import { call, type PagedData } from './call'
import type { MentorCard } from './gameCards'
import { nested, paging, prose, text, whole } from './fields'
import { voiceClip } from './upload'

/** How far a card has come on its way to a mentor's. Only with an offer can others order. */
export const MentorState = { unpaid: 0, paid: 2, applied: 3, refused: 4, offered: 5 } as const

/** What a buyer can say of a mentor in a word. */
export interface RatingTag {
  id: number
  title: string
  /** Who added it; 0 when the service did. */
  add_waste_id: number
}

const phone = { card_id: whole, mobile: text, event: text.default('verification') }

const service = {
  card_id: whole,
  mentor_sound: nested(voiceClip),
  mentor_skill_image: nested(z.array(text).max(30, '技能图片最多30张')).default([]),
  mentor_logo: text.default(''),
  mentor_describe: prose.max(40, '描述最多40个字').default(''),
}

export const mentorCalls = {
  /** Pays the fee of an application, unless it is paid already. */
  'ucenter/applymentorpayed': call<null>()({ card_id: whole }),
  /** Whether a number may be proved for a card; "user/sendcaptcha" then sends the code. */
  'ucenter/checkphone': call<null>()(phone),
  'user/phoneright': call<null>()({ ...phone, captcha: text }),
  'ucenter/applymentor': call<null>()(service),
  'ucenter/editmentor': call<null>()(service),

  /** The mentors of the game that a category of voice rooms is about. */
  'mentor/homecatelist': call<PagedData<MentorCard>>()({ ...paging, category_id: whole }),

  /** The tags of a game: of one class, or with `code` "all" of all. */
  'ucenter/attrinfo': call<Pick<PagedData<RatingTag>, 'data'>>()({
    category_id: whole,
    type: whole.optional(),
    code: text.optional(),
  }),
}
