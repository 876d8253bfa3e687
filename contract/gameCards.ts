import { z } from 'zod'
import { call, type PagedData } from './call'
import { nested, paging, text, whole } from './fields'
import type { JsonText } from './jsonText'
import type { VoiceClip } from './upload'

/** What a game may ask of its players, in the order of the form. */
export const cardColumns = [
  'game_server',
  'game_platform',
  'game_area',
  'game_level',
  'game_require',
] as const
export type CardColumn = (typeof cardColumns)[number]

/** The chosen values by id and by title. Of a column that the game doesn't use, these are 0 and empty. */
type CardValues = Record<CardColumn, number> & Record<`${CardColumn}_name`, string>

/** How a user plays a game. */
export interface GameCard extends CardValues {
  id: number
  category_id: number
  /** Its pictures ship with the app server. */
  category: { id: number; title: string; cate_logo: string; card_bj: string }
  game_nickname: string
  /** 0 no mentor, 1 mentor, 3 applied for it. */
  is_mentor: number
}

/** A card as its owner has it in the list. */
export interface OwnGameCard extends GameCard {
  /** One of `MentorState` of the mentors' calls. */
  state: number
}

/** A card together with the service that its owner offers, or wants to offer. */
export interface MentorCard extends OwnGameCard {
  /** Star coins for a game and for a day. */
  price: number
  day_price: number
  /** The full address of a picture; empty without one. */
  mentor_logo: string
  mentor_describe: string
  /** For the owner only; empty for others. */
  mentor_phone: string
  mentor_sound: JsonText<VoiceClip>
  mentor_skill_image: JsonText<string[]>
  /** The ids of the tags that buyers chose, each as often as it was chosen. */
  evaluate: JsonText<number[]>
  /** Over all raters; 0 before the first. */
  average_score: number
  technical_average_score: number
  service_average_score: number
  sound_average_score: number
  score_count: number
  userinfo: { waste_id: number; nickname: string; avatar: string; gender: number }
}

export interface GameGroup {
  title: string
  childs: { id: number; title: string; cate_logo: string | null }[]
}

export interface CardForm {
  id: number
  title: string
  cate_logo: string
  use_column: JsonText<CardColumn[]>
}

export type CardChoices = Partial<Record<CardColumn, { id: number; title: string }[]>>

const choice = whole.optional()
const chosenTitle = text.optional()

export const gameCardCalls = {
  'ucenter/cardlist': call<OwnGameCard[]>()({}),
  'ucenter/delcard': call<null>()({ card_id: whole }),
  'ucenter/cardinfo': call<MentorCard>()({ card_id: whole }),
  /** The own cards with which one is a mentor, or wants to be one. */
  'zuser/mymentor': call<PagedData<GameCard>>()({ ...paging, total: whole.optional() }),

  'soundroom/catelist': call<GameGroup[]>()({}),
  'ucenter/getcardcolumn': call<CardForm>()({ id: whole }),
  'ucenter/getcardattr': call<CardChoices>()({
    cate_id: whole,
    column: nested(z.array(z.enum(cardColumns)).max(cardColumns.length)),
  }),
  /** Phones send the titles of what they chose too; this server goes by the ids. */
  'ucenter/addcard': call<null>()({
    category_id: whole,
    game_nickname: text.max(30, '昵称最多30个字'),
    game_platform: choice,
    game_area: choice,
    game_level: choice,
    game_server: choice,
    game_require: choice,
    game_platform_name: chosenTitle,
    game_area_name: chosenTitle,
    game_level_name: chosenTitle,
    game_server_name: chosenTitle,
    game_require_name: chosenTitle,
  }),
}
