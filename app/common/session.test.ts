import type { UserInfo } from '#contract/user'
import { readStored } from '@/kit/storage'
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

  const next = { waste_id: 100002, token: 'b' } as UserInfo
  login(next)
  changeInfo(user)
  expect(userInfo.value).toEqual(next)
})
