import { emojiByCode, emojiOf } from './emojis'
import type { LetterBlock } from './letter'

/** Cuts a typed text into text and the emoji pictures of a folder. A code that no emoji has stays as typed. */
export function textToNodes(text: string, emojiFolder: string): LetterBlock[] {
  if (!text) return []
  const children = text
    .split(/(\[[^[\]()|]+\])/)
    .filter(Boolean)
    .map((piece) => {
      const emoji = emojiByCode.get(piece)
      return emoji
        ? { name: 'img' as const, attrs: { src: `${emojiFolder}/${emoji.url}` } }
        : { name: 'text' as const, text: piece }
    })
  return [{ name: 'div', children }]
}

/** What was typed before it was cut into nodes. Of pictures only emoji remain. */
export const nodesToText = ([block]: LetterBlock[]) =>
  (block?.children ?? [])
    .map((node) => (node.name === 'text' ? node.text : (emojiOf(node.attrs.src)?.alt ?? '')))
    .join('')
