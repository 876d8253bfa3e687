import { expect, test } from 'vitest'
import {
  dateFormat,
  discount,
  ellipsis,
  format,
  keepTwoNum,
  lastfour,
  mouth,
  nametwo,
  Obj2Str,
  ordertime,
} from './texts'

const time = new Date(2027, 0, 3, 9, 5, 3).getTime() / 1000

test.each([
  [ellipsis('一二三四五六😀八'), '一二三四五六😀'],
  [keepTwoNum(5), '0.05'],
  [keepTwoNum('1234'), '12.34'],
  [keepTwoNum(''), '0.00'],
  [Obj2Str({}), ''],
  [Obj2Str({ id: 7, from: 'a&b' }), 'id=7&from=a&b'],
  [discount(0.85), 9],
  [discount('0.35'), 4],
  [dateFormat(time), '01.03'],
  [dateFormat(0), 0],
  [ordertime(time), '2027-01-03 09:05:03'],
  [mouth('2027-01-03 09:05:03'), '01.03'],
  [nametwo('林小溪'), '林*溪'],
  [nametwo('林'), '林*'],
  [lastfour('6222021234567890'), '************7890'],
  [format(time, 'M.d'), '1.3'],
  [format(time, 'yy年MM月 h:m q'), '27年01月 9:5 1'],
])('%s is %s', (text, expected) => {
  expect(text).toBe(expected)
})
