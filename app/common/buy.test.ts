import type { UserInfo } from '#contract/user'
import { question } from '@/kit/messages'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { buy } from './buy'
import { useSession } from './session'

/** What was booked, by the ids of the purchases. */
let booked: Map<string, string>
beforeEach(() => {
  booked = new Map()
  localStorage.clear()
  vi.useFakeTimers({ toFake: ['Date'] })
})
afterEach(() => vi.useRealTimers())

const pass = (minutes: number) => vi.setSystemTime(Date.now() + minutes * 60_000)

/** The server books each id once. The phone may not hear of it. */
const order = (gift: string, { lost = false, name = 'gift', by = buy } = {}) =>
  by(name, { gift }, ({ purchase_id }) => {
    const repeat = booked.has(purchase_id) || undefined
    if (!repeat) booked.set(purchase_id, gift)
    return lost ? Promise.reject(new Error('lost')) : Promise.resolve({ code: 1, msg: '', repeat })
  })
const lose = (gift: string, options = {}) =>
  expect(order(gift, { lost: true, ...options })).rejects.toThrow('lost')

async function reply(choice: string) {
  await vi.waitUntil(() => question.value)
  const { choices, answer } = question.value!
  answer(choices.indexOf(choice))
}

it('books a lost purchase once, without a question to whoever taps again', async () => {
  await lose('rose')
  await lose('rose')
  await order('tea', { name: 'another gift' })
  expect(await order('rose')).toMatchObject({ code: 1 })
  expect([...booked.values()]).toEqual(['rose', 'tea'])
  await order('rose')
  await Promise.all([order('rose'), order('rose')])
  expect(booked.size).toBe(5)
})

it('books as many as were wanted when several answers were lost', async () => {
  await Promise.all([lose('boat'), lose('boat')])
  await Promise.all([order('boat'), order('boat')])
  expect(booked.size).toBe(2)
})

it.each([
  { change: 'the wish has changed', gift: 'tea', minutes: 0, code: 0 },
  { change: 'some time has passed', gift: 'rose', minutes: 1, code: 1 },
])('asks whether it is to be another when $change', async ({ gift, minutes, code }) => {
  await lose('rose')
  pass(minutes)
  const declined = order(gift)
  await reply('不用了')
  expect(await declined).toMatchObject({ code })
  expect([...booked.values()]).toEqual(['rose'])

  await lose('rose')
  pass(minutes)
  const wanted = order(gift)
  await reply('再来一次')
  expect(await wanted).toMatchObject({ code: 1 })
  expect([...booked.values()]).toEqual(['rose', 'rose', gift])
})

it('knows a purchase again after the app was closed, also while it was asked for', async () => {
  void buy('gift', { gift: 'kite' }, ({ purchase_id }) => {
    booked.set(purchase_id, 'kite')
    return new Promise<never>(() => {})
  })
  vi.resetModules()
  const { buy: by } = await import('./buy')
  expect(await order('kite', { by })).toMatchObject({ code: 1 })
  expect(booked.size).toBe(1)
  await order('kite', { by })
  expect(booked.size).toBe(2)
})

it('has forgotten a purchase that was answered after its user was signed out', async () => {
  const { login, logout } = useSession()
  const signIn = () => login({ waste_id: 1, token: 'a' } as UserInfo)
  signIn()
  const first = order('lantern')
  logout({ keepsDrafts: true })
  await first
  signIn()
  await order('lantern')
  expect(booked.size).toBe(2)
})
