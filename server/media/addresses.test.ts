import { expect, it } from 'vitest'
import { addressOf, placeOf } from './addresses'

const here = 'http://192.168.1.5:8080'

it.each([
  `${here}/oss/picture/a.jpg`,
  `${here}/assets/play/gifs/hello.webp`,
  `${here}/oss/wenlo/common/prompt-sound.mp3`,
])('leads to %s again', (address) => {
  expect(addressOf(placeOf(address, here), here)).toBe(address)
})

it.each([
  'https://elsewhere.example/oss/picture/a.jpg',
  '//elsewhere.example/oss/picture/a.jpg',
  `${here}@elsewhere.example/oss/a.jpg`,
  '/oss/http://elsewhere.example/a.jpg',
  `${here}/oss/https://elsewhere.example/a.jpg`,
  '/oss/https:%2F%2Felsewhere.example/a.jpg',
  '/oss/\\\\elsewhere.example/a.jpg',
  '/oss//elsewhere.example/a.jpg',
  '/oss//api/user/logout',
  '/oss/../api/user/review',
  '/oss/%2e%2e/api/user/review',
  '/oss/..%2Fapi/user/review',
  '/oss/',
  '/api/user/review',
  'javascript:alert(1)',
  'data:text/html,x',
  'http://',
])('takes no file from %s', (address) => {
  expect(() => placeOf(address, here)).toThrow('只能发送从相册或表情中选择的文件')
})

it('takes no upload that is gone, such as a draft may still name', () => {
  const gone = `${here}/oss/picture/0b0e7a52-58f1-4b53-9f0c-2f6f3a1c9d10.jpg`
  expect(() => placeOf(gone, here)).toThrow('已过期')
})
