import type { PushPayload } from '#contract/push'
import type { UserInfo } from '#contract/user'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { useSession } from './common/session'
import { now } from './kit/clock'
import { device } from './kit/device'
import { question } from './kit/messages'
import { banner, tapNotice } from './kit/notices'
import { definePages, pages, relaunch } from './kit/pages'
import { playPrompt } from './kit/player'
import { usePush } from './kit/push'
import { NoAnswer } from './kit/request'
import { readStored } from './kit/storage'
import { launch } from './launch'

vi.mock('./kit/push', () => ({
  pushClientId: () => 'this phone',
  usePush: vi.fn(() => ({ open: () => {}, leave: () => {} })),
}))
vi.mock('./kit/player', () => ({ playPrompt: vi.fn(() => Promise.resolve()) }))
vi.stubGlobal('fetch', () => Promise.reject(new Error('offline')))

const { login, logout } = useSession()
const chat = { obj_id: 7, obj_avatar: '', obj_nickname: '小美', session_code: 3, code: 'chat' } as const
const letter = (url: string): PushPayload => ({ event: 0, param: JSON.stringify(chat), url })

const shown = () => pages.map(({ route }) => route.path)
const page = () => Promise.resolve({ default: {} })
definePages([{ path: 'home' }, { path: 'chat' }], { home: page, chat: page })
launch()

function receive(payload: PushPayload, push_clientid = 'tablet,this phone') {
  const message = { id: 1, type: 'receive', title: '小美', content: '在吗', push_clientid } as const
  vi.mocked(usePush).mock.lastCall![0].heard({ ...message, payload: JSON.stringify(payload) })
}

beforeEach(async () => {
  login({ waste_id: 1 } as UserInfo)
  device.notices = []
  await relaunch('home')
})

test('shows what is meant for this phone, while somebody is signed in', async () => {
  receive(letter('/chat'), 'tablet,other phone')
  expect(device.notices).toHaveLength(0)
  receive(letter('/chat'))
  expect(device.notices).toMatchObject([{ title: '小美', content: '在吗' }])

  logout()
  await vi.waitFor(() => expect(device.notices).toHaveLength(0))
  receive(letter('/chat'))
  expect(device.notices).toHaveLength(0)
})

test('a server that fails to tell of the user still reaches the phone', async () => {
  const { reachable } = vi.mocked(usePush).mock.lastCall![0]
  await expect(reachable()).rejects.toBeInstanceOf(NoAnswer)
  const fetch = vi.spyOn(globalThis, 'fetch').mockImplementation((url) => {
    const fails = String(url).includes('user/review')
    return Promise.resolve(new Response('{"code":1}', { status: fails ? 500 : 200 }))
  })
  await reachable()
  expect(question.value?.content).toContain('500')
  question.value!.answer(0)
  fetch.mockRestore()
})

test('a call rings and stays in view, whatever else comes, until it is over', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const call = (): PushPayload => ({ event: 0, param: JSON.stringify(chat), url: '/chat', begin_time: now() })
  const rings = async () => {
    vi.mocked(playPrompt).mockClear()
    await vi.advanceTimersByTimeAsync(20_000)
    return vi.mocked(playPrompt).mock.calls.length
  }
  const payload = JSON.stringify(call())
  receive(JSON.parse(payload) as PushPayload)
  receive(letter('/chat'))
  expect(await rings()).toBeGreaterThan(5)
  expect(banner.value?.payload).toBe(payload)
  vi.mocked(usePush).mock.lastCall![0].heard({ type: 'over', payload })
  expect([banner.value, device.notices.length]).toEqual([undefined, 1])
  expect(await rings()).toBe(0)

  // Its user has left the app, and comes back by its icon.
  device.app_open = false
  receive(call())
  receive(letter('/chat'))
  expect(await rings()).toBeGreaterThan(5)
  device.app_open = true
  expect(banner.value).toBeDefined()
  await rings()
  await rings()
  expect(banner.value).toBeUndefined()
  expect(await rings()).toBe(0)
})

test('the notice of a letter goes once it was read, also on another phone', () => {
  receive(letter('/chat'))
  const { heard } = vi.mocked(usePush).mock.lastCall![0]
  for (const news of [
    { session_code: 3, read: false },
    { session_code: 4, read: true },
  ]) {
    heard({ type: 'talk', ...news })
    expect(device.notices).toHaveLength(1)
  }
  heard({ type: 'talk', session_code: 3, read: true })
  expect(device.notices).toHaveLength(0)
})

test.each<[string, PushPayload, string[], unknown]>([
  ['a chat', letter('/chat'), ['home', 'chat'], chat],
  ['a chat that can not be opened', letter('/gone'), ['home'], undefined],
  ['a page', { event: 2, url: '/chat' }, ['home', 'chat'], undefined],
])('a tap opens %s', async (_, payload, stack, record) => {
  localStorage.clear()
  receive(payload)
  tapNotice(device.notices[0]!)
  await vi.waitFor(() => expect(device.notices).toHaveLength(0))
  await vi.waitFor(() => expect([shown(), readStored('chat_record')]).toEqual([stack, record]))
})

test('an iPhone that has its network back asks nothing more, and stays where it is', async () => {
  device.system = 'ios'
  device.network = false
  await vi.waitFor(() => expect(question.value?.content).toBe('当前设备无网络或网络较差'))
  device.network = true
  await vi.waitFor(() => expect(question.value).toBeUndefined())
  expect([device.app_open, shown()]).toEqual([true, ['home']])
  device.system = 'android'
})
