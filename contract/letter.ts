import { call } from './call'

export const letterCalls = {
  'letter/unread': call<number>()({}),
}
