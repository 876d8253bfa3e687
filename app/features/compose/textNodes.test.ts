/*
 * Checks how typed text is cut into text and emoji, which picture addresses count as emoji, and
 * what deleting one character leaves. Text that names no known emoji, or looks like HTML, has to
 * come through unchanged.
 */
import { emojiOf } from '#contract/emojis'
import { emojiFolder } from '@/settings'
import { expect, test } from 'vitest'
import { textToNodes, withoutLastCharacter } from './textNodes'

/** The parts of a text: text as it is, an emoji as the name of its file. */
const partsOf = (text: string) =>
  textToNodes(text).flatMap(({ children }) =>
    children.map((node) => (node.name === 'text' ? node.text : { file: node.attrs.src.split('/').at(-1) })),
  )
const smile = { file: 'slightly-smiling-face.webp' }

test.each<[text: string, parts: unknown[]]>([
  ['', []],
  ['你好[微笑]', ['你好', smile]],
  ['[微笑][微笑]!', [smile, smile, '!']],
  ['[没有这个]', ['[没有这个]']],
  ['[[微笑]]', ['[', smile, ']']],
  ['[微笑(]', ['[微笑(]']],
  ['[微\n笑]', ['[微\n笑]']],
  ['<b>5&6</b>', ['<b>5&6</b>']],
  ['&lt;img src="x">', ['&lt;img src="x">']],
])('"%s" becomes text and emoji', (text, parts) => {
  expect(partsOf(text)).toEqual(parts)
})

// The server in the address doesn't decide: a known file gives the emoji's own file name, an
// unknown one gives undefined.
test.each([
  [`${emojiFolder}/rose.webp`, 'rose.webp'],
  ['https://another.server/assets/rose.webp', 'rose.webp'],
  ['https://another.server/tracker.gif', undefined],
  ['javascript:alert(1)', undefined],
])('%s is drawn as %s', (src, drawn) => {
  expect(emojiOf(src)?.url).toBe(drawn)
})

// A character is a grapheme: the family, joined from several code points, goes at once, and so
// does "e" with its accent. An emoji in brackets is still plain text here and loses just "]".
// Empty text has no last segment, so the slice runs to its end.
test.each([
  ['你好', '你'],
  ['你好[微笑]', '你好[微笑'],
  ['字𠀀', '字'],
  ['一家👨‍👩‍👧', '一家'],
  ['e\u0301', ''],
  ['', ''],
])('deleting in "%s" leaves "%s"', (text, left) => {
  expect(withoutLastCharacter(text)).toBe(left)
})
