import type { UserInfo } from '#contract/user'
import { question } from '@/kit/messages'
import { beforeEach, expect, it, vi } from 'vitest'
import { buy, doOnce } from './buy'
import { useSession } from './session'

/** What was booked, by the ids of the purchases. */
let booked: Map<string, string>
beforeEach(() => {
  booked = new Map()
  localStorage.clear()
})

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

it.each([
  { wish: 'same', gift: 'rose', code: 1, yes: '再来一次', wanted: ['rose', 'rose'] },
  // The user still sees it, and may tap once more.
  { wish: 'changed', gift: 'tea', code: 0, yes: '继续', wanted: ['tea'] },
])('books a lost purchase once, and asks who repeats it with the $wish wish', async (repeated) => {
  const { gift, code, yes, wanted } = repeated
  await lose('rose')
  await lose('rose')
  await order('boat', { name: 'another gift' })
  const declined = order(gift)
  await reply('不用了')
  expect(await declined).toMatchObject({ code, msg: '上次的已经成功', paid: { gift: 'rose' } })
  expect([...booked.values()]).toEqual(['rose', 'boat'])

  await lose('rose')
  const another = order(gift)
  await reply(yes)
  expect(await another).toMatchObject({ code: 1 })
  expect([...booked.values()]).toEqual(['rose', 'boat', ...wanted])
})

it('books as many as were wanted, also when several answers were lost', async () => {
  await Promise.all([order('boat'), order('boat')])
  await Promise.all([lose('boat'), lose('boat')])
  const again = Promise.all([order('boat'), order('boat')])
  for (const _ of [1, 2]) await reply('不用了')
  await again
  expect(booked.size).toBe(4)
})

it('asks nobody about what there can’t be another of', async () => {
  const by = doOnce
  await lose('share', { by })
  expect(await order('share', { by })).toMatchObject({ code: 1 })
  expect(booked.size).toBe(1)
})

it('knows a purchase again after the app was closed, also while it was asked for', async () => {
  void doOnce('gift', { gift: 'kite' }, ({ purchase_id }) => {
    booked.set(purchase_id, 'kite')
    return new Promise<never>(() => {})
  })
  vi.resetModules()
  const { doOnce: by } = await import('./buy')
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
  logout()
  await first
  signIn()
  await order('lantern')
  expect(booked.size).toBe(2)
  logout()
})
