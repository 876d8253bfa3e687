import { expect, test } from 'vitest'
import { useKeypad } from './keypad'

const amount = { leng: '6', pass: false, decimal: 0, pointOnZero: '.' } as const
const count = { leng: '6', pass: false, decimal: 0 }
const redPacket = { leng: '6', pass: false, decimal: 2 }

// "<" is the delete key. The last column is the entry that the last key reports; none when it did nothing.
test.each([
  ['amount', amount, '0', '12', '12', '12'],
  ['a seventh digit', amount, '0', '9999999', '999999', undefined],
  ['keys behind a chip', amount, '10000', '55', '100005', undefined],
  ['delete of the last digit', amount, '5', '<', '0', ''],
  ['delete that may leave nothing', { ...amount, pass: true }, '5', '<', '', ''],
  ['point on an amount of 0', { ...amount, decimal: 2 }, '0', '.05', '.05', '.05'],
  ['a third decimal', { ...amount, decimal: 2 }, '12.34', '5', '12.34', '12.34'],
  ['count', count, 0, '052', '52', '52'],
  ['0 on a count of 0', count, '0', '0', '0', '0'],
  ['red packet', redPacket, '0', '.555', '0.55', '0.55'],
  ['decimals of a red packet', redPacket, '0', '12.345', '12.34', '12.34'],
  ['a second point', redPacket, '12.3', '.', '12.3', '12.3'],
  ['point on nothing', { ...redPacket, pass: true }, '5', '<.', '0.', '0.'],
  ['delete down to 0', redPacket, '0.5', '<<<', '0', ''],
  ['keys on a full red packet', redPacket, '999.99', '1', '999.99', undefined],
])(
  '%s',
  (_, { pointOnZero, ...rules }: typeof count & { pointOnZero?: '.' }, start, keys, shown, reported) => {
    let last: string | undefined
    const { entry, press, erase } = useKeypad({ rules, start, pointOnZero, changed: (text) => (last = text) })
    for (const key of keys) {
      last = undefined
      if (key === '<') erase()
      else press(key)
    }
    expect([entry.value, last]).toEqual([shown, reported])
  },
)

test('a confirmed entry loses its last point', () => {
  const { entry, finish } = useKeypad({ rules: redPacket, start: '8.', changed: () => {} })
  expect([finish(), entry.value]).toEqual(['8', '8'])
})
