import { expect, it } from 'vitest'
import { titleLines } from './drawPoster'

it.each([
  ['fits on one line', 'abcdefghij', ['abcdefghij']],
  ['brings its last character alone to the second line', 'abcdefghijk', ['abcdefghij', 'k']],
  // The character that begins the second line is not counted there.
  ['fills both lines', 'abcdefghijKLMNOPQRSTU', ['abcdefghij', 'KLMNOPQRSTU']],
  ['is cut where it is longer', 'abcdefghijKLMNOPQRSTUV', ['abcdefghij', 'KLMNOP...']],
  ['keeps an emoji whole', 'abcdefghi🏸🎁', ['abcdefghi🏸', '🎁']],
])('a title %s', (_, title, lines) => expect(titleLines(title, () => 1, 10)).toEqual(lines))
