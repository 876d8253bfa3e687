import { letterCalls } from '#contract/letter'
import { serve } from '../serve'

export const letter = serve(letterCalls, {
  'letter/unread': () => 0,
})
