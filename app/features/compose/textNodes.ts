import { emojilist } from '#contract/emojis'
import { textToNodes as cutText } from '#contract/textNodes'
import { emojiFolder } from '@/settings'

const emojiByFile = new Map(emojilist.map((emoji) => [emoji.url, emoji]))

/** The address of an emoji's picture. */
export const emojiUrl = (file: string) => `${emojiFolder}/${file}`

/** Cuts a typed text into text and emoji pictures. */
export const textToNodes = (text: string) => cutText(text, emojiFolder)

/** The emoji that a node of a text names; nothing for any other picture. */
export const emojiOf = (src: string) => emojiByFile.get(src.split('/').at(-1)!)

const characters = new Intl.Segmenter('zh', { granularity: 'grapheme' })

/** Takes off what a reader sees as the last character, however many code units it has. */
export function withoutLastCharacter(text: string) {
  const last = [...characters.segment(text)].at(-1)
  return text.slice(0, last?.index)
}
