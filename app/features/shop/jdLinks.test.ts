import { expect, it } from 'vitest'
import { jdKeyword } from './jdLinks'

const other = { refusal: '该链接不是京东商品' }
const noNumber = { refusal: '获取京东商品SKU异常' }

it.each([
  ['https://item.jd.com/123.html', { keyword: '123' }],
  ['https://item.jd.com/123.HTML?from=a&b=%E4%BA%AC#top', { keyword: '123' }],
  ['https://item.m.jd.com/product/456.html', { keyword: '456' }],
  ['https://u.jd.com/AbC12', noNumber],
  ['https://shop.example/123.html', other],
  // What the domain stands in does not matter.
  ['https://shop.example/123.html?back=jd.com', { keyword: '123' }],
])('reads the link %s', (text, expected) => expect(jdKeyword(text)).toEqual(expected))

it.each([
  '连衣裙',
  ' ',
  '看看这个 https://item.jd.com/123.html',
  'https://item.jd.com/123.html ',
  'https://item.jd.com/123.html.',
  'HTTPS://item.jd.com/123.html',
  'https://jd/123.html',
  'item.jd.com/123.html',
])('takes "%s" for words', (keyword) => expect(jdKeyword(keyword)).toEqual({ keyword }))
