import { expect, it } from 'vitest'
import { encipher, hashPassword } from '../rules/passwords'
import { createWorld } from '../world'

const mobile = '13912345678'

async function askForCode(world: ReturnType<typeof createWorld>, event = 'rlogin') {
  await world.stranger.call('user/sendcaptcha', { mobile, event })
  return world.sms(mobile)[0]!.code
}

it('makes an account for a new number and finds it again', async () => {
  const world = createWorld()
  const first = await world.stranger.call('user/captchalogin', { mobile, captcha: await askForCode(world) })
  const second = await world.stranger.call('user/captchalogin', { mobile, captcha: await askForCode(world) })
  expect(first.data?.userinfo).toMatchObject({ mobile, state: 1 })
  expect(second.data?.userinfo.waste_id).toBe(first.data?.userinfo.waste_id)
  expect(second.data?.userinfo.token).not.toBe(first.data?.userinfo.token)
})

it('takes a code once, within minutes, for its own purpose', async () => {
  const world = createWorld()
  const signIn = async (captcha: string) =>
    (await world.stranger.call('user/captchalogin', { mobile, captcha })).code

  expect(await signIn(await askForCode(world, 'changemobile'))).toBe(0)

  const used = await askForCode(world)
  expect([await signIn(used), await signIn(used)]).toEqual([1, 0])

  const late = await askForCode(world)
  world.wait(300)
  expect(await signIn(late)).toBe(0)
})

it('gives up on a code after five wrong guesses', async () => {
  const world = createWorld()
  const captcha = await askForCode(world)
  for (let guess = 0; guess < 5; guess++)
    await world.stranger.call('user/captchalogin', { mobile, captcha: '0000' })
  expect(await world.stranger.call('user/captchalogin', { mobile, captcha })).toMatchObject({ code: 0 })
})

it('signs in by user name or number with the enciphered password', async () => {
  const world = createWorld()
  world.person({ username: 'xiaomei', mobile, password_hash: hashPassword('secret88') })
  const signIn = async (account: string, password: string) =>
    (await world.stranger.call('user/login', { account, password })).code

  expect(await signIn('xiaomei', encipher('secret88'))).toBe(1)
  expect(await signIn(mobile, encipher('secret88'))).toBe(1)
  expect(await signIn('xiaomei', encipher('secret89'))).toBe(0)
  expect(await signIn('xiaomei', 'secret88')).toBe(0)
  expect(await signIn('nobody', encipher('secret88'))).toBe(0)
})
