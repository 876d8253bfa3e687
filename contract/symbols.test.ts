import { expect, test } from 'vitest'
import { hasUnsupportedSymbol } from './symbols'

test.each([
  'Wenlo™',
  '©2026',
  '®',
  '😀',
  '\u{1F000}',
  '\u{1FBFF}',
  '5️⃣',
  '*️⃣',
  '#⃣',
  '→',
  '⭕',
  '〰',
  '〽',
  '㊗️',
  '‼️',
])('"%s" can’t be sent', (text) => {
  expect(hasUnsupportedSymbol(text)).toBe(true)
})

test.each(['你好[微笑]', 'Hello, world! 100% *#', '“好”、《书》。！～……', '\u{20000}', '㊗', '5', '℃'])(
  '"%s" can be sent',
  (text) => {
    expect(hasUnsupportedSymbol(text)).toBe(false)
  },
)
