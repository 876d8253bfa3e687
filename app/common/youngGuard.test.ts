import type { UserInfo } from '#contract/user'
import { isTimeKnown, learnTime } from '@/kit/clock'
import { toast } from '@/kit/messages'
import { definePages, openPage, pages, relaunch } from '@/kit/pages'
import { writeStored } from '@/kit/storage'
import { kefuData } from '@/settings'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { visit } from './navigation'
import { useSession } from './session'
import { signOut } from './signOut'
import { keepYouthInside, youngGuard } from './youngGuard'

const names = [
  'login/login',
  'user/user',
  'service/young',
  'service/youngmy',
  'square/detail',
  'square/topic',
  'chat/chatbox',
].map((name) => `pages/${name}`)
const page = () => Promise.resolve({ default: {} })
definePages(
  names.map((path) => ({ path })),
  Object.fromEntries(names.map((name) => [name, page])),
  youngGuard,
)
keepYouthInside()

const { login, hasLogin, changeInfo } = useSession()
const signIn = (young_type: number, token = 'first') => login({ waste_id: 1, young_type, token } as UserInfo)
const shown = () => pages.map(({ route }) => route.path.replace('pages/', ''))

/** Sets the phone's clock. A server tells it the time. */
function setTime(time: string, told = time) {
  vi.setSystemTime(`2026-05-01T${time}`)
  learnTime(new Date(`2026-05-01T${told}`).toUTCString(), Date.now())
}

beforeEach(() => {
  vi.useFakeTimers()
  setTime('12:00')
})
afterEach(() => {
  vi.useRealTimers()
  toast.value = undefined
})

test('switching it on closes the pages below, and the page on top unless it is one for youths', async () => {
  signIn(0)
  await relaunch('/pages/user/user')
  await openPage('/pages/square/topic')
  await openPage('/pages/service/young')
  changeInfo({ young_type: 1 })
  await vi.waitFor(() => expect(shown()).toEqual(['service/young']))

  signIn(0)
  await relaunch('/pages/square/topic')
  changeInfo({ young_type: 1 })
  await vi.waitFor(() => expect(shown()).toEqual(['service/youngmy']))
})

test('switching it off on another phone opens the usual page, and signing out none', async () => {
  signIn(1)
  await relaunch('/pages/service/youngmy')
  changeInfo({ young_type: 0 })
  await vi.waitFor(() => expect(shown()).toEqual(['user/user']))

  signIn(1)
  await vi.waitFor(() => expect(shown()).toEqual(['service/youngmy']))
  await signOut()
  expect(shown()).toEqual(['login/login'])
})

test('opens pages for youths only, and says so', async () => {
  signIn(1)
  await relaunch('/pages/service/youngmy')
  expect(await visit('/pages/square/topic?id=1')).toBe(false)
  expect(toast.value?.text).toBe('青少年模式下不能打开此页面')
  expect(await visit('/pages/square/detail')).toBe(true)

  writeStored('chat_record', { ...kefuData[0]!, obj_id: 7 })
  expect(await visit('/pages/chat/chatbox')).toBe(false)
  writeStored('chat_record', kefuData[0]!)
  expect(await visit('/pages/chat/chatbox')).toBe(true)
  expect(shown()).toEqual(['service/youngmy', 'square/detail', 'chat/chatbox'])
})

test.each([
  ['05:59', false, 'login/login'],
  ['06:00', true, 'service/youngmy'],
  ['21:59', true, 'service/youngmy'],
  ['22:00', false, 'login/login'],
])('at %s the way to the own page leads elsewhere', async (time, staysSignedIn, page) => {
  signIn(1)
  setTime(time)
  await relaunch('/pages/user/user').catch(({ message }: Error) => expect(message).toContain('22:00-6:00'))
  await vi.advanceTimersByTimeAsync(1500)
  expect(shown()).toEqual([page])
  expect(hasLogin.value).toBe(staysSignedIn)
})

test.each([
  ['02:00', '10:00', 'service/youngmy'],
  ['10:00', '23:00', 'login/login'],
])(
  'a phone that is started at %s by its own clock goes by the server, where it is %s',
  async (time, told, page) => {
    signIn(1)
    vi.setSystemTime(`2026-05-01T${time}`)
    isTimeKnown.value = false
    await relaunch('/pages/user/user')
    setTime(time, told)
    await vi.advanceTimersByTimeAsync(1500)
    expect(shown()).toEqual([page])
  },
)

test('whoever signs in before the night message is gone stays signed in', async () => {
  signIn(1)
  setTime('22:00')
  await expect(relaunch('/pages/user/user')).rejects.toThrow()
  signIn(0, 'second')
  await vi.advanceTimersByTimeAsync(1500)
  expect(hasLogin.value).toBe(true)
})
