import { emojiByCode, emojilist } from '#contract/emojis'
import type { LetterBlock } from '#contract/letter'
import { emojiFolder } from '@/settings'

const emojiByFile = new Map(emojilist.map((emoji) => [emoji.url, emoji]))

/** The address of an emoji's picture. */
export const emojiUrl = (file: string) => `${emojiFolder}/${file}`

/** Cuts a typed text into text and emoji pictures. A code that no emoji has stays as typed. */
export function textToNodes(text: string): LetterBlock[] {
  if (!text) return []
  const children = text
    .split(/(\[[^[\]()|]+\])/)
    .filter(Boolean)
    .map((piece) => {
      const emoji = emojiByCode.get(piece)
      return emoji
        ? { name: 'img' as const, attrs: { src: emojiUrl(emoji.url) } }
        : { name: 'text' as const, text: piece }
    })
  return [{ name: 'div', children }]
}

/** The emoji that a node of a text names; nothing for any other picture. */
export const emojiOf = (src: string) => emojiByFile.get(src.split('/').at(-1)!)

const characters = new Intl.Segmenter('zh', { granularity: 'grapheme' })

/** Takes off what a reader sees as the last character, however many code units it has. */
export function withoutLastCharacter(text: string) {
  const last = [...characters.segment(text)].at(-1)
  return text.slice(0, last?.index)
}
