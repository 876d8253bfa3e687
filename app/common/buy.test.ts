import type { UserInfo } from '#contract/user'
import { expect, it, vi } from 'vitest'
import { buy } from './buy'
import { useSession } from './session'

it('names a purchase anew unless its answer was lost', async () => {
  const names: string[] = []
  const order = (gift: string, answer = Promise.resolve()) =>
    buy({ gift }, ({ purchase_id }) => {
      names.push(purchase_id)
      return answer
    })
  const lose = (gift: string) =>
    expect(order(gift, Promise.reject(new Error('lost')))).rejects.toThrow('lost')

  await lose('rose')
  await order('tea')
  await lose('rose')
  await order('rose')
  await order('rose')
  await Promise.all([order('tea'), order('tea')])

  const [rose, tea, ...later] = names
  expect(later.slice(0, 2)).toEqual([rose, rose])
  expect(new Set([rose, tea, ...later.slice(2)]).size).toBe(5)
})

it('buys as many as were wanted when several answers were lost', async () => {
  const names: string[] = []
  const order = (answer: Promise<void>) =>
    buy({ gift: 'boat' }, ({ purchase_id }) => {
      names.push(purchase_id)
      return answer
    })
  await Promise.allSettled([1, 2].map(() => order(Promise.reject(new Error('lost')))))
  await Promise.all([1, 2].map(() => order(Promise.resolve())))
  expect(new Set(names).size).toBe(2)
})

it('knows a purchase again after the app was closed, also while it was asked for', async () => {
  const names: string[] = []
  const order = ({ purchase_id }: { purchase_id: string }) => {
    names.push(purchase_id)
    return names.length < 2 ? new Promise<void>(() => {}) : Promise.resolve()
  }
  void buy({ gift: 'kite' }, order)
  vi.resetModules()
  const { buy: buyAgain } = await import('./buy')
  await buyAgain({ gift: 'kite' }, order)
  await buyAgain({ gift: 'kite' }, order)
  expect(names[1]).toBe(names[0])
  expect(names[2]).not.toBe(names[0])
})

it('has forgotten a purchase that was answered after its user was signed out', async () => {
  const { login, logout } = useSession()
  const signIn = () => login({ waste_id: 1, token: 'a' } as UserInfo)
  const names: string[] = []
  let answer = () => {}
  const order = () =>
    buy({ gift: 'lantern' }, ({ purchase_id }) => {
      names.push(purchase_id)
      return new Promise<void>((resolve) => (answer = resolve))
    })
  signIn()
  const first = order()
  logout({ keepsDrafts: true })
  answer()
  await first
  signIn()
  void order()
  expect(new Set(names).size).toBe(2)
})
