import { openCall } from './call'
import { text } from './fields'

/** What a carrier gives a phone that proves its number. */
export interface CarrierProof {
  access_token: string
}

/** What WeChat, Alipay and the carriers on a phone ask of their own services, under `/outside/sign-in/`. */
export const signInCalls = {
  /** Answers a code that works once. */
  wechat: openCall<{ code: string }>()({ account: text.min(1) }),
  /** Alipay's gives a code too, to an app that says who it is and what it wants to know. */
  alipay: openCall<{ auth_code: string }>()({
    account: text.min(1),
    appId: text,
    scheme: text,
    scope: text,
    state: text,
  }),
  carrier: openCall<CarrierProof>()({ mobile: text }),
}
