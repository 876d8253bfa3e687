import type { JsonText } from '#contract/jsonText'
import type { LetterBlock } from '#contract/letter'
import { textToNodes } from '#contract/textNodes'
import { settings } from '../settings'

/** A typed text with its emoji as pictures, for a phone that reaches the server at `origin`. */
export const nodesOf = (text: string, origin: string): JsonText<LetterBlock[]> =>
  text && JSON.stringify(textToNodes(text, `${origin}/assets/play/emojis/${settings.emojiSet}`))
