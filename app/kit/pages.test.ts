import { beforeEach, expect, test, vi } from 'vitest'
import { ask, choose, question, toast, toastDuring } from './messages'
import { definePages, goBack, leaveBy, openPage, pages, pressBackKey, relaunch, replacePage } from './pages'

/** Lets pages arrive, which a slow network holds back. */
let arrive: Record<string, () => void> = {}
const names = ['home', 'list', 'detail', 'login']

definePages(
  names.map((path) => ({ path })),
  Object.fromEntries(
    names.map((name) => [
      name,
      () => new Promise((resolve) => (arrive[name] = () => resolve({ default: {} }))),
    ]),
  ),
)

const shown = () => pages.map(({ route }) => route.path)

async function show(opening: Promise<void>, name: string) {
  arrive[name]!()
  await opening
}

beforeEach(async () => {
  arrive = {}
  await show(relaunch('home'), 'home')
  await show(openPage('list'), 'list')
})

test.each<[string, () => unknown, string[]]>([
  ['the back key has called it off', () => pressBackKey(() => {}), ['home', 'list']],
  ['the user has gone back', () => goBack(), ['home']],
  ['another page was wanted since', () => show(openPage('login'), 'login'), ['home', 'list', 'login']],
  ['all pages have closed', () => show(relaunch('login'), 'login'), ['login']],
])('a late page stays away when %s', async (_, moveOn, stack) => {
  const late = openPage('detail')
  await moveOn()
  arrive.detail!()
  await expect(late).rejects.toThrow('')
  expect(shown()).toEqual(stack)
})

test('a page asks before it is left, or before a payment that leads away from it, and once', async () => {
  const asks = vi.fn(() => Promise.resolve(false))
  pages.at(-1)!.cover.push(asks)
  const pay = vi.fn(async () => {
    const opened = openPage('detail')
    await vi.waitFor(() => arrive.detail!())
    await opened
  })
  for (const open of [openPage, replacePage]) await expect(open('detail')).rejects.toThrow('')
  await leaveBy(pay)
  expect([asks.mock.calls.length, pay.mock.calls.length]).toEqual([3, 0])
  asks.mockResolvedValue(true)
  await leaveBy(pay)
  expect([asks.mock.calls.length, shown()]).toEqual([4, ['home', 'list', 'detail']])
})

test.each<[string, () => unknown]>([
  ['closes', () => goBack()],
  ['is covered', () => show(openPage('detail'), 'detail')],
  ['gives way to the login page', () => show(relaunch('login'), 'login')],
])('a page that %s takes along what it asks and tells, but not what the app asks', async (_, change) => {
  const asked = [ask({ content: '删除吗?' }), choose(['拍照', '相册'])]
  const update = ask({ content: '升级吗?', ofPage: false })
  void toastDuring('正在加载', new Promise(() => {}))
  await change()
  expect(toast.value).toBeUndefined()
  expect(await Promise.all(asked)).toEqual([false, -1])
  expect(question.value?.content).toBe('升级吗?')
  question.value?.answer(1)
  expect(await update).toBe(true)
})
