import { expect, it } from 'vitest'
import { encipher, hashPassword } from '../rules/account/passwords'
import { isSignedIn } from '../sessions'
import { devices } from '../tables/devices'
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
  world.wait(60)

  const used = await askForCode(world)
  expect([await signIn(used), await signIn(used)]).toEqual([1, 0])

  const late = await askForCode(world)
  world.wait(300)
  expect(await signIn(late)).toBe(0)
})

it('limits guesses over all codes of a number, without locking its owner out elsewhere', async () => {
  const world = createWorld()
  const home = world.strangerFrom('192.168.1.7')
  const guess = async (captcha: string) =>
    (await world.stranger.call('user/captchalogin', { mobile, captcha })).msg
  for (let guesses = 0; guesses < 3; guesses++) {
    await askForCode(world)
    expect([await guess('0000'), await guess('0000')]).toContain('验证码不正确')
    world.wait(60)
  }
  const captcha = await askForCode(world)
  expect(await guess(captcha)).toMatch(/^操作太频繁，请\d+分钟后再试$/)
  expect((await home.call('user/captchalogin', { mobile, captcha })).code).toBe(1)
})

it('keeps no owner out whose number is guessed at from one address, however patiently', async () => {
  const world = createWorld()
  const signIn = async (phone: typeof world.stranger, captcha: string) =>
    (await phone.call('user/captchalogin', { mobile, captcha })).code
  let captcha = ''
  for (let guesses = 0; guesses < 60; guesses++) {
    world.wait(600)
    captcha = await askForCode(world)
    await signIn(world.stranger, '0000')
  }
  expect(await signIn(world.strangerFrom('192.168.1.7'), captcha)).toBe(1)
})

it('sends no second code within a minute, unless the first one is used', async () => {
  const world = createWorld()
  const send = async (event = 'rlogin') =>
    (await world.stranger.call('user/sendcaptcha', { mobile, event })).msg
  expect(await send()).toBe('验证码已发送')
  world.wait(15)
  expect(await send()).toBe('操作太频繁，请45秒后再试')
  expect(world.sms(mobile)).toHaveLength(1)

  await world.stranger.call('user/captchalogin', { mobile, captcha: world.sms(mobile)[0]!.code })
  expect(await send()).toBe('验证码已发送')
})

it('sends the code that signs in, however many others were asked for', async () => {
  const world = createWorld()
  const send = async (event: string) => (await world.stranger.call('user/sendcaptcha', { mobile, event })).msg
  expect(await send('changemobile')).toBe('验证码已发送')
  expect(await send('made up')).toBe('操作太频繁，请60秒后再试')
  expect(await send('rlogin')).toBe('验证码已发送')
})

it('limits guesses at a password, also those that are sent at once', async () => {
  const world = createWorld()
  world.person({ username: 'xiaomei', mobile, password_hash: await hashPassword('secret88') })
  const signIn = async (account: string, password: string, phone = world.stranger) =>
    (await phone.call('user/login', { account, password: encipher(password) })).msg

  const guesses = await Promise.all(
    Array.from({ length: 30 }, (_, i) => signIn(i % 2 ? mobile : 'xiaomei', 'wrong')),
  )
  expect(guesses.filter((msg) => msg === '用户名或密码不正确')).toHaveLength(10)
  expect(await signIn('xiaomei', 'secret88')).toBe('操作太频繁，请2分钟后再试')
  expect(await signIn('xiaomei', 'secret88', world.strangerFrom('192.168.1.7'))).toBe('')
  world.wait(120)
  expect(await signIn('xiaomei', 'secret88')).toBe('')
})

it('signs in by user name or number with the enciphered password', async () => {
  const world = createWorld()
  world.person({ username: 'xiaomei', mobile, password_hash: await hashPassword('secret88') })
  const signIn = async (account: string, password: string) =>
    (await world.stranger.call('user/login', { account, password })).code

  expect(await signIn('xiaomei', encipher('secret88'))).toBe(1)
  expect(await signIn(mobile, encipher('secret88'))).toBe(1)
  expect(await signIn('xiaomei', encipher('secret89'))).toBe(0)
  expect(await signIn('xiaomei', 'secret88')).toBe(0)
  expect(await signIn('nobody', encipher('secret88'))).toBe(0)
})

it('signs in whoever WeChat vouches for, once, and asks newcomers for a phone number', async () => {
  const { stranger, services } = createWorld()
  const authorise = async (account: string) => (await services.call('wechat', { account })).data!.code
  const enter = async (code: string) => (await stranger.call('user/appwxlogin', { code })).data

  const code = await authorise('山月')
  const newcomer = await enter(code)
  expect(newcomer).toMatchObject({ state: 0, nickname: '', nickname_wechat: '山月' })
  expect(await enter(code)).toBeNull()
  expect((await enter(await authorise('山月')))?.waste_id).toBe(newcomer?.waste_id)
  expect((await enter(await authorise('海星')))?.waste_id).not.toBe(newcomer?.waste_id)
})

it('signs in the owner of the SIM that the carrier vouches for', async () => {
  const world = createWorld()
  const owner = world.person({ mobile })
  const prove = async () => (await world.services.call('carrier', { mobile })).data!.access_token
  const enter = async (access_token: string) =>
    (await world.stranger.call('user/univerify', { access_token })).data?.userinfo.waste_id

  expect(await enter(await prove())).toBe(owner.waste_id)
  expect(await enter(mobile)).toBeUndefined()
  const wechat = await world.services.call('wechat', { account: mobile })
  expect(await enter(wechat.data!.code)).toBeUndefined()
  const late = await prove()
  world.wait(300)
  expect(await enter(late)).toBeUndefined()
})

it('registers an account whose number is not bound before its owner proves it', async () => {
  const { stranger, shop, person } = createWorld()
  const owner = person({ mobile: '13800138000' })
  const register = async (username: string, number = mobile) =>
    (await shop.call('user/register', { username, password: 'abc123', mobile: number })).msg

  expect(await register('xiaomei_1')).toBe('注册成功，请登录后绑定手机号')
  expect(await register('xiaomei_1')).toBe('用户名已被使用')
  expect(await register('xiaomei_2', owner.mobile!)).toBe('手机号已注册，请直接登录')
  const signedIn = await stranger.call('user/login', { account: 'xiaomei_1', password: encipher('abc123') })
  expect(signedIn.data?.userinfo).toMatchObject({ state: 0, mobile: '' })
})

it('signs out one phone, and no other of the same user', async () => {
  const { as, person, stranger, db } = createWorld()
  const mei = person()
  const [phone, tablet] = [as(mei), as(mei)]
  for (const [cid, { call }] of Object.entries({ phone, tablet })) await call('user/savecid', { cid })
  await stranger.call('user/logout', { token: phone.token })
  expect([phone, tablet].map(({ token }) => isSignedIn(db, token))).toEqual([false, true])
  // A phone that goes on listening hears nothing more.
  expect(db.select().from(devices).all()).toMatchObject([{ cid: 'tablet' }])
})

it('gives a phone to whoever signed in on it last', async () => {
  const world = createWorld()
  const [mei, lan] = [world.person(), world.person()]
  for (const user of [mei, lan, mei]) await world.as(user).call('user/savecid', { cid: 'phone-A' })
  expect(world.db.select().from(devices).all()).toMatchObject([{ cid: 'phone-A', user_id: mei.id }])
})

it('keeps the latest phones of a user only', async () => {
  const world = createWorld()
  const { call } = world.as(world.person())
  for (let phone = 1; phone <= 12; phone++) {
    await call('user/savecid', { cid: `phone-${phone}` })
    world.wait(1)
  }
  const kept = world.db.select().from(devices).all()
  expect(kept.map(({ cid }) => cid)).toEqual(Array.from({ length: 10 }, (_, i) => `phone-${i + 3}`))
})
