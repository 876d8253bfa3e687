import { expect, it } from 'vitest'
import { constellationOf } from './constellation'

it.each([
  ['2000-03-20', '双鱼座'],
  ['2000-03-21', '白羊座'],
  ['2000-12-21', '射手座'],
  ['2000-12-22', '摩羯座'],
  ['2000-01-19', '摩羯座'],
  ['2000-01-20', '水瓶座'],
  ['2000-02-18', '水瓶座'],
  ['', ''],
])('knows the sign of "%s"', (birthday, sign) => expect(constellationOf(birthday)).toBe(sign))
