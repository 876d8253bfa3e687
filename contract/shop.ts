import { openCall } from './call'
import { text } from './fields'

/** What the phone asks of the shop server. */
export const shopCalls = {
  'user/register': openCall<null>()({ username: text, password: text, mobile: text }),
}
