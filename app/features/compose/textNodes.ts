import { emojiByCode } from '#contract/emojis'
import type { LetterBlock } from '#contract/letter'
import { serverUrl } from '@/common/mediaUrl'

const folder = serverUrl('assets/play/emojis/fluent')

/** Cuts a typed text into text and emoji pictures. A code that no emoji has stays as typed. */
export function textToNodes(text: string): LetterBlock[] {
  const children = text
    .split(/(\[[^[\]()|]+\])/)
    .filter(Boolean)
    .map((piece) => {
      const emoji = emojiByCode.get(piece)
      if (!emoji) return { name: 'text' as const, text: piece }
      return { name: 'img' as const, attrs: { src: `${folder}/${emoji.url}` } }
    })
  return [{ name: 'div', children }]
}

/** The address of the emoji that a node of a letter names; nothing for any other picture. */
export function emojiOf(src: string) {
  const file = src.split('/').at(-1)!
  return [...emojiByCode.values()].some(({ url }) => url === file) ? `${folder}/${file}` : undefined
}
