import { call } from './call'
import { flag, text } from './fields'
import type { Settings } from './user'

/** One record a user. The flags stand in the user record too, as `sets`. */
export interface SettingsRecord extends Settings {
  /** Name and number on the identity card, enciphered. */
  card_name: string
  card_number: string
  /** Photos of the identity card, as paths in the bucket; empty without one. */
  front_card: string
  back_card: string
}

export const accountSettingCalls = {
  'zuser/getstting': call<SettingsRecord>()({}),
  'zuser/setmessagepush': call<null>()({ message_push: flag }),
  'zuser/setpersonalizedpush': call<null>()({ personalized_push: flag }),
  'zuser/setpromptsound': call<null>()({ prompt_sound: flag }),
  'zuser/hidecard': call<null>()({ hide_card: flag }),
  'zuser/hidetrends': call<null>()({ hide_trends: flag }),
  'zuser/hidecare': call<null>()({ hide_care: flag }),
  'zuser/hidearea': call<null>()({ hide_area: flag }),
  'zuser/hidepersonality': call<null>()({ hide_personality: flag }),
  /** Asks for an identity check. Name and number are enciphered. */
  'zuser/authentication': call<null>()({
    card_name: text,
    card_number: text,
    front_card: text,
    back_card: text,
  }),
  /** Switches youth mode on. `value` is its password, four digits, enciphered. */
  'zuser/setyoung': call<null>()({ value: text }),
  /** Switches it off, for whoever knows the password. */
  'zuser/closeyoung': call<null>()({ value: text }),
  /** What closing the account would destroy, in words for its owner. Refuses while it can't be closed. */
  'zuser/losses': call<string[]>()({}),
  /** Closes the account for good. */
  'zuser/logoff': call<null>()({}),
}
