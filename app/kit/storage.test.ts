import { expect, it } from 'vitest'
import { readList, writeStored } from './storage'

it('takes nothing but a list for one', () => {
  expect(readList('OldKeys')).toEqual([])
  writeStored('OldKeys', ['口红'])
  const key = Object.keys(localStorage)[0]!
  const lists = ['["口红"]', '{}', '["口'].map((text) => {
    localStorage.setItem(key, text)
    return readList('OldKeys')
  })
  expect(lists).toEqual([['口红'], undefined, undefined])
})
