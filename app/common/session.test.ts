import type { UserInfo } from '#contract/user'
import { readStored, writeStored } from '@/kit/storage'
import { expect, test } from 'vitest'
import { useSession } from './session'

const { userInfo, login, logout, changeInfo } = useSession()
const user = { waste_id: 100001, token: 'a', cares: [2] } as UserInfo

test('fresh fields are merged and stored', () => {
  login(user)
  changeInfo({ cares: [2, 3] })
  expect(userInfo.value).toEqual({ ...user, cares: [2, 3] })
  expect(readStored('userInfo')).toEqual(userInfo.value)
})

test('an answer that comes after the user has left changes nothing', () => {
  login(user)
  logout()
  changeInfo(user)
  expect(readStored('userInfo')).toBeUndefined()

  // The same user may have come back, with a session of their own.
  for (const waste_id of [100001, 100002]) {
    const next = { waste_id, token: 'b' } as UserInfo
    login(next)
    changeInfo(user)
    expect(userInfo.value).toEqual(next)
  }
})

test('what a user leaves on the phone is there for nobody else', () => {
  const other = { waste_id: 100002, token: 'b' } as UserInfo
  const left = [user, user, other].map((next) => {
    login(next)
    const found = readStored('nowImage')
    writeStored('nowImage', ['my-cat.jpg'])
    logout()
    return found
  })
  expect(left).toEqual([undefined, ['my-cat.jpg'], undefined])
})
