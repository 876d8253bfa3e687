import { textToNodes as cutText } from '#contract/textNodes'
import { emojiFolder } from '@/settings'

/** The address of an emoji's picture. */
export const emojiUrl = (file: string) => `${emojiFolder}/${file}`

/** Cuts a typed text into text and emoji pictures. */
export const textToNodes = (text: string) => cutText(text, emojiFolder)

const characters = new Intl.Segmenter('zh', { granularity: 'grapheme' })

/** Takes off what a reader sees as the last character, however many code units it has. */
export function withoutLastCharacter(text: string) {
  const last = [...characters.segment(text)].at(-1)
  return text.slice(0, last?.index)
}
