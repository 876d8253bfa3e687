import type { UserInfo } from '#contract/user'
import { mask, question, toast, withMask } from '@/kit/messages'
import { definePages, pages } from '@/kit/pages'
import { NoAnswer } from '@/kit/request'
import { readStored, writeStored } from '@/kit/storage'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dataOrTell, dataUnlessZero, endFailure } from './failures'
import { $http, $shop, direct } from './http'
import { useSession } from './session'

const { hasLogin, login, logout } = useSession()
const user = { waste_id: 100001, token: 'secret' } as UserInfo
const loginPage = 'pages/login/login'

const answers: { status: number; body: string }[] = []
const sent = vi.fn((_url: string, _init: RequestInit) => {
  const { status, body } = answers.shift()!
  return Promise.resolve(new Response(body, { status }))
})

function answer(status: number, body: unknown) {
  answers.push({ status, body: JSON.stringify(body) })
}

const review = () => $http('user/review', 'get', {})
const shown = () => [toast.value?.text, question.value?.content]

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('fetch', sent)
  definePages([{ path: loginPage }], { [loginPage]: () => Promise.resolve({ default: {} }) })
  login(user)
})

afterEach(() => {
  vi.useRealTimers()
  sent.mockClear()
  pages.length = 0
  toast.value = undefined
  while (question.value) question.value.answer(0)
})

test('sends nothing for a signed-out user, and leads to the login page', async () => {
  logout()
  await expect(review()).rejects.toMatchObject({ untold: '' })
  expect(shown()).toEqual(['登陆失效', undefined])
  expect(pages).toHaveLength(0)
  await vi.advanceTimersByTimeAsync(500)
  expect(pages.map(({ route }) => route.path)).toEqual([loginPage])
  expect(sent).not.toHaveBeenCalled()

  const [shownPage] = pages
  await review().catch(endFailure)
  await vi.advanceTimersByTimeAsync(500)
  expect(pages).toEqual([shownPage])
})

test('a lapsed session ends once, however many calls find out, and again after the next sign-in', async () => {
  for (let round = 0; round < 2; round++) {
    pages.length = 0
    login(user)
    answer(401, {})
    answer(401, { msg: '请先登录' })
    const calls = [withMask('发布中', review), review()]
    for (const call of calls) await expect(call).rejects.toMatchObject({ statusCode: 401, untold: '' })
    expect(shown()).toEqual(['登陆失效401', undefined])
    await vi.runOnlyPendingTimersAsync()
    expect([pages.length, mask.value]).toEqual([1, undefined])
    expect([hasLogin.value, readStored('userInfo')]).toEqual([false, undefined])
  }
})

test('what a proxy says for a server that restarts counts as no answer', async () => {
  for (const status of [502, 503, 504]) {
    answer(status, '<html>Bad Gateway</html>')
    await expect(review()).rejects.toBeInstanceOf(NoAnswer)
  }
  expect(question.value).toBeUndefined()
})

test('a late answer for an ended session leaves the next one alone', async () => {
  answer(401, {})
  const late = review()
  login({ ...user, token: 'next' })
  await expect(late).rejects.toMatchObject({ statusCode: 401 })
  expect([hasLogin.value, ...shown()]).toEqual([true, undefined, undefined])
})

test('a lapsed session leaves alone whoever has signed in since in another window', async () => {
  login(user)
  const next = { ...user, token: 'next' }
  writeStored('userInfo', next)
  answer(401, {})
  await expect(review()).rejects.toMatchObject({ statusCode: 401 })
  expect([hasLogin.value, readStored('userInfo')]).toEqual([false, next])
})

test.each([
  [500, { msg: '服务器开小差了' }, '服务器开小差了'],
  [500, {}, '500数据格式错误'],
  [501, {}, '数据格式错误'],
  [200, { status: -1, msg: '库存不足' }, '库存不足'],
])('HTTP %i with %o rejects after telling %s', async (status, body, message) => {
  answer(status, body)
  await expect(review()).rejects.toMatchObject({ statusCode: status })
  expect(question.value?.content).toBe(message)
})

test('a failure that no caller of a direct call reacts to is told', async () => {
  answer(401, { msg: '请先登录' })
  await direct('letter/unread', 'get', {}).catch(endFailure)
  expect(shown()).toEqual(['请先登录', undefined])
})

test.each([
  [200, { code: 0, msg: '余额不足', data: null }, '余额不足', undefined],
  [200, { code: 0, msg: '', data: null }, '获取数据异常', undefined],
  [500, { msg: '服务器开小差了' }, '获取数据异常', '服务器开小差了'],
])('HTTP %i with %o leaves a page without data, and %s to read', async (status, body, text, told) => {
  answer(status, body)
  expect(await dataOrTell(review()).catch(endFailure)).toBeUndefined()
  expect(shown()).toEqual([text, told])
})

const refusedOutside = { error_response: { sub_msg: '商品已下架' } }
test.each([
  [{ code: 2, msg: '', data: ['野点羽毛球拍'] }, ['野点羽毛球拍'], undefined],
  [{ code: 1, msg: '', data: refusedOutside }, undefined, '商品已下架'],
  [{ code: 2, msg: '', data: refusedOutside }, undefined, '商品已下架'],
  [{ code: 2, msg: '请稍后再试', data: null }, undefined, '请稍后再试'],
  [{ code: 0, msg: '请稍后再试', data: null }, undefined, '请稍后再试'],
])('a shop server that answers %o gives %o', async (body, data, text) => {
  answer(200, body)
  expect(await dataUnlessZero(review())).toEqual(data)
  expect(toast.value?.text).toBe(text)
})

test('a failed server is told once, however many calls find out', async () => {
  answer(500, {})
  answer(500, {})
  await Promise.allSettled([review(), review()])
  question.value!.answer(0)
  expect(question.value).toBeUndefined()
})

test.each([
  [{ code: 0, msg: '余额不足', data: null }, undefined],
  [{ code: 0, status: -1, msg: '', data: null }, undefined],
  [{ code: 0, status: -10010, msg: '请稍后', data: null }, '请稍后'],
])('%o is passed on to the caller', async (body, message) => {
  answer(200, body)
  await expect(review()).resolves.toEqual(body)
  expect(question.value?.content).toBe(message)
})

test.each([
  ['user/register', '/shop/api/user/register', {}],
  ['jtt/jttbanner', '/shop/api/jtt/jttbanner', { platform: 'jtt' }],
  ['dataoke/tbbanner', '/shop/api/dataoke/tbbanner', { platform: 'tb' }],
  ['vendor/index', '/shop/api/vendor/index', {}],
  ['vendor/vendor/leave', '/shop/api/vendor/vendor/leave', { platform: 'pdd' }],
])('the shop server hears which catalogue %s belongs to', async (path, url, platform) => {
  const data = { username: 'meimei', password: 'secret1', mobile: '13800000001' }
  answer(200, { code: 1 })
  await $shop(path as 'user/register', 'post', data)
  const [address, { headers, body }] = sent.mock.lastCall!
  expect(address).toBe(location.origin + url)
  expect(headers).toMatchObject({ Token: 'secret' })
  expect(JSON.parse(body as string)).toEqual({ ...data, ...platform })
})

test('the app server hears which app asks', async () => {
  answer(200, { code: 1 })
  await review()
  expect(sent.mock.lastCall?.[0]).toBe(`${location.origin}/api/user/review?platform=myapp`)
})
