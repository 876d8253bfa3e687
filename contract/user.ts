import { call, openCall } from './call'
import type { GameCard } from './gameCards'
import { text, whole } from './fields'
import type { JsonText } from './jsonText'
import type { Level } from './levels'
import type { Matchmaking } from './matchmakingProfile'
import type { RoomRole } from './roomRoles'
import type { ShopProfile } from './shop/account'
import type { StarTaskFlag } from './stars'

export interface Settings {
  /** 0: no notices. */
  message_push: number
  /** 1: notices about what might please the user. */
  personalized_push: number
  /** 1: a new chat message plays a sound. */
  prompt_sound: number
  is_hide_card: number
  is_hide_trends: number
  is_hide_care_all: number
  is_hide_personality: number
  is_hide_area: number
}

/** What everybody may see of a user. */
export interface PublicProfile {
  /** The public number: the user in every request, chat, follow and share code. */
  waste_id: number
  nickname: string
  /** Shown when there is no nickname. */
  nickname_wechat: string
  /** A path in the bucket, like all pictures of a profile. */
  avatar: string
  /** 0 not given, 1 female, 2 male. */
  gender: number
  personal_center_bj: string
  /** JSON text of the tag in use; empty when none. */
  use_label: string
  /** JSON text of the voice introduction; empty when none. */
  sound_video: string
  /** The signature. */
  bio: string
  /** 0 not submitted, -1 refused, 1 submitted, 2 verified. */
  real_authentication: number
  commonlevel: Level
  /** Nobility in chat rooms and in live rooms; missing before the first level. */
  chatroomnoble?: Level
  liveroomnoble?: Level
}

export interface Interest {
  id: number
  title: string
}

/** The signed-in user's own record. */
export interface UserInfo extends PublicProfile, Matchmaking, ShopProfile, Record<StarTaskFlag, number> {
  token: string
  /** The internal number, which the shop pages send. */
  id: number
  openid: string

  /** "2000-01-31"; empty when not given. */
  birthday: string
  interest_arr: JsonText<Interest[]>
  university_name: string
  /** Where the user says to live: the code of the district, its full name and the names of what it lies in. */
  area_code: string
  address: string
  province_name: string
  city_name: string
  area_name: string

  /** How often these may still be changed, the signature within this month. */
  nickname_free_count: number
  bio_count: number
  sound_video_count: number
  mobile: string

  /** 1: a phone number is bound. */
  state: number
  mobile_change: number
  /** 1: youth mode is on. */
  young_type: number
  recommend_first_login: number
  card: GameCard[]

  /** How often the photo wall was refreshed today, and how many paper notes may still be thrown. */
  today_refreash_atlas: number
  today_send_paper_number: number
  /** What the user earns of the price of a task: 1.2 is a fifth more. */
  task_ratio: number

  /** The stars that the user holds, and all ever earned: the points of `commonlevel`. */
  common_virtual_price: number
  common_score: number
  /** The points of `chatroomnoble`. */
  chatroom_noble_score: number
  /** 1: signed in for today. */
  today_sign: number
  /** The days signed in a row, one entry each; empty when there are none. */
  week_daily_tasks: JsonText<number[]>

  sets: Partial<Settings>
  /** What the user is in the room that was entered last; only the phone keeps it. */
  userRole?: Partial<RoomRole>

  /** Followed users. */
  cares: number[]
  /** Liked posts, videos and map messages, and collected videos. */
  thumbs: number[]
  thumbsvideo: number[]
  thumbsmap: number[]
  collectionvideo: number[]
}

export const userCalls = {
  /** With a `card_id` the code serves that game card alone. */
  'user/sendcaptcha': openCall<null>()({ mobile: text, event: text, card_id: whole.optional() }),
  'user/captchalogin': openCall<{ userinfo: UserInfo }>()({ mobile: text, captcha: text }),
  /** `password` is enciphered. */
  'user/login': openCall<{ userinfo: UserInfo }>()({ account: text, password: text }),
  /** `code` comes from WeChat. */
  'user/appwxlogin': openCall<UserInfo>()({ code: text }),
  /** `access_token` comes from the phone's carrier. */
  'user/univerify': openCall<{ userinfo: UserInfo }>()({ access_token: text }),
  /** Ends the session of a token, whoever is signed in on the phone by then. */
  'user/logout': openCall<null>()({ token: text }),
  'user/review': call<{ userinfo: UserInfo }>()({}),
  /** Registers the phone for push messages under its client id. */
  'user/savecid': call<null>()({
    cid: text.min(1),
    device_id: text.default(''),
    device_brand: text.default(''),
    oaid: text.default(''),
    device_model: text.default(''),
    rom_name: text.default(''),
  }),
}
