import type { UserInfo } from '#contract/user'
import { relaunch } from '@/kit/pages'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useSession } from './session'
import { youngGuard } from './youngGuard'

vi.mock('@/kit/pages', () => ({ relaunch: vi.fn(async () => {}) }))

const { login, hasLogin } = useSession()
const signIn = (young_type: number, token = 'first') => login({ waste_id: 1, young_type, token } as UserInfo)

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.mocked(relaunch).mockClear()
})

test('lets everybody else pass', () => {
  signIn(0)
  expect(youngGuard()).toBe(false)
  expect(relaunch).not.toHaveBeenCalled()
})

test.each([
  ['05:59', false, '/pages/login/login'],
  ['06:00', true, '/pages/service/youngmy'],
  ['21:59', true, '/pages/service/youngmy'],
  ['22:00', false, '/pages/login/login'],
])('at %s youth mode leads elsewhere', (time, staysSignedIn, page) => {
  signIn(1)
  vi.setSystemTime(`2026-05-01T${time}`)
  expect(youngGuard()).toBe(true)
  vi.advanceTimersByTime(1500)
  expect(vi.mocked(relaunch).mock.lastCall?.[0]).toBe(page)
  expect(hasLogin.value).toBe(staysSignedIn)
})

test('whoever signs in before the night message is gone stays signed in', () => {
  signIn(1)
  vi.setSystemTime('2026-05-01T22:00')
  youngGuard()
  signIn(0, 'second')
  vi.advanceTimersByTime(1500)
  expect(hasLogin.value).toBe(true)
  expect(relaunch).not.toHaveBeenCalled()
})
