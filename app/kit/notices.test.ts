import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { createApp, defineComponent, effectScope, h, nextTick } from 'vue'
import { device } from './device'
import NoticeBanner from './NoticeBanner.vue'
import { ask, question, withMask } from './messages'
import { banner, dropNotices, onNoticeTap, raiseNotice, tapNotice, waitingNotices } from './notices'
import { definePages, openPage, pages, relaunch } from './pages'

const page = (setup?: () => void) => async () => ({
  default: defineComponent(() => {
    setup?.()
    return () => h('p')
  }),
})

const slowly =
  <Result>(load: () => Promise<Result>) =>
  async () => {
    await new Promise((resolve) => setTimeout(resolve))
    return load()
  }

definePages([{ path: 'login' }, { path: 'user' }, { path: 'letters' }], {
  login: page(() => void relaunch('/user')),
  user: slowly(page()),
  letters: page(),
})

/** The app takes what was tapped, as long as the test runs. */
function takeTapped(hook: (payload: string) => void) {
  const app = effectScope()
  app.run(() => onNoticeTap(hook))
  onTestFinished(() => app.stop())
}

beforeEach(() => {
  pages.length = 0
  device.notices = []
  device.badge = 0
  device.notifications = true
})

test('a notice shows on the phone until it is tapped', () => {
  raiseNotice({ title: '小美', content: '你好' })
  raiseNotice({ title: '阿强', content: '在吗' })
  expect(banner.value?.title).toBe('阿强')
  expect(device.badge).toBe(2)

  tapNotice(waitingNotices.value[0]!)
  expect(waitingNotices.value.map(({ title }) => title)).toEqual(['小美'])
  expect(banner.value).toBeUndefined()
})

test('a phone with notices switched off shows none', () => {
  device.notifications = false
  raiseNotice({ title: '小美', content: '你好' })
  expect(device.notices).toEqual([])
})

test('the page of a notice that has started the app opens above the first pages', async () => {
  raiseNotice({ title: '小美', content: '你好', payload: '/letters' })
  tapNotice(waitingNotices.value[0]!)

  const taken = vi.fn((address: string) => void openPage(address))
  createApp(() => pages.map((page) => h(page.component, { key: page.id }))).mount(
    document.createElement('div'),
  )
  takeTapped(taken)
  await relaunch('/login')

  await vi.waitFor(() => expect(pages.map(({ route }) => route.path)).toEqual(['user', 'letters']))
  expect(taken).toHaveBeenCalledOnce()
  expect(device.notices).toEqual([])
})

test('a notice waits for work that goes on, also while that asks something', async () => {
  takeTapped(() => {})
  await relaunch('/user')
  const work = withMask('', () => ask({ content: '再来一次？' }))
  raiseNotice({ title: '小美', content: '你好', payload: '/letters' })
  tapNotice(waitingNotices.value[0]!)
  await nextTick()
  expect(device.notices).toHaveLength(1)
  question.value!.answer(0)
  await work
  await vi.waitFor(() => expect(device.notices).toEqual([]))
})

test('what is over goes from the phone, and off the number on the icon', () => {
  for (const payload of ['first', 'second', 'first']) raiseNotice({ title: '小美', content: '你好', payload })
  dropNotices((payload) => payload === 'first')
  expect(device.notices).toMatchObject([{ payload: 'second' }])
  expect([device.badge, banner.value]).toEqual([1, undefined])
})

test('of notices that come together the first shows at once, and then the last', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const phone = document.createElement('div')
  createApp(NoticeBanner).mount(phone)
  for (const title of ['小美', '阿强', '凯凯']) {
    raiseNotice({ title, content: '你好' })
    await nextTick()
    expect(phone.textContent).toMatch(/^小美((?!阿强|凯凯).)*$/)
  }
  vi.advanceTimersByTime(500)
  await nextTick()
  expect(phone.textContent).toContain('凯凯')
})
