import { expect, it } from 'vitest'
import { getBoxClass } from './boxClass'

it.each([
  ['', ''],
  ['ab:cd', 'w200'],
  ['0123456789', 'w300'],
  ['小美:今晚早睡', 'w300'],
  ['一二三四五六七八九十', 'w400'],
  ['😀😀😀😀😀😀😀:1', 'w500'],
])('gives a bubble for "%s" the class "%s"', (text, classname) => expect(getBoxClass(text)).toBe(classname))

it('leaves some texts a bubble that just fits', () => {
  const classes = ['abc', '0123456789', '小美:今晚早睡'].map((text) => getBoxClass(text, [10, 20]))
  expect(classes).toEqual(['w200', '', 'w300'])
})
