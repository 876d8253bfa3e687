import { expect, it } from 'vitest'
import { appLink, readAppLink } from './appLinks'

it('leads to what was shared', () => {
  expect(readAppLink(appLink('post', 7).split('#')[1]!)).toEqual({ kind: 'post', number: 7 })
})

it.each([
  '',
  '/pages/square/detail',
  '/pages/square/detail?vid=7',
  '/pages/square/detail?id=-7',
  '/pages/user/viewuser?uid=javascript:alert(1)',
  '/pages/user/recharge?paying=100&id=7',
  'https://elsewhere.example/pages/square/detail?id=7',
])('opens nothing by "%s"', (hash) => {
  expect(readAppLink(hash)).toBeUndefined()
})
