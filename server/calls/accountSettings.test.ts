import { expect, it } from 'vitest'
import { encipher } from '../rules/account/passwords'
import { identities } from '../tables/identities'
import { users } from '../tables/users'
import { createWorld } from '../world'

const form = {
  card_name: encipher('王小美'),
  card_number: encipher('110101199003071234'),
  front_card: 'picture/front.jpg',
  back_card: 'picture/back.jpg',
}

it('keeps each switch, in the settings and in the user record', async () => {
  const world = createWorld()
  const mei = world.as(world.person())
  expect((await mei.call('zuser/getstting', {})).data).toMatchObject({ message_push: 1, is_hide_card: 0 })

  await Promise.all([
    mei.call('zuser/setmessagepush', { message_push: 0 }),
    mei.call('zuser/hidecard', { hide_card: 1 }),
    mei.call('zuser/hidetrends', { hide_trends: 1 }),
  ])
  const sets = { message_push: 0, is_hide_card: 1, is_hide_trends: 1 }
  expect((await mei.call('zuser/getstting', {})).data).toMatchObject({ ...sets, is_hide_area: 0 })
  expect((await mei.call('user/review', {})).data?.userinfo.sets).toEqual(sets)
})

it('checks an identity once, and holds no readable name or number', async () => {
  const world = createWorld()
  const { call } = world.as(world.person())
  const state = async () => (await call('user/review', {})).data?.userinfo.real_authentication
  const decide = async (accept: boolean) => {
    const [decision] = (await world.desk.call('decisions', {})).data!
    expect(decision?.lines).toEqual(['姓名：王小美', '身份证号：110101199003071234'])
    await world.desk.call('decisions', { id: decision!.id, accept })
  }

  expect((await call('zuser/authentication', form)).code).toBe(1)
  expect(await state()).toBe(1)
  expect((await call('zuser/authentication', form)).code).toBe(0)
  expect(JSON.stringify(world.db.all('select * from identities, decisions'))).not.toMatch(/小美|1990/)

  await decide(false)
  expect(await state()).toBe(-1)
  expect((await call('zuser/getstting', {})).data).toMatchObject(form)
  await call('zuser/authentication', form)
  await decide(true)
  expect(await state()).toBe(2)
  expect((await call('zuser/authentication', form)).code).toBe(0)
})

it.each([
  ['an empty name', { card_name: encipher(' ') }, '请输入您的真实姓名'],
  ['a number in the clear', { card_number: '110101199003071234' }, '请输入您的身份证号'],
  ['no photo of the back', { back_card: '' }, '请上传身份证反面照'],
])('refuses an identity with %s', async (_, wrong, msg) => {
  const world = createWorld()
  const { call } = world.as(world.person())
  expect(await call('zuser/authentication', { ...form, ...wrong })).toMatchObject({ code: 0, msg })
  expect((await call('user/review', {})).data?.userinfo.real_authentication).toBe(0)
})

it('closes an account on all phones and frees its number', async () => {
  const world = createWorld()
  const mobile = '13912345678'
  const mei = world.person({ nickname: '小美', mobile })
  const [phone, other, azhou] = [world.as(mei), world.as(mei), world.as(world.person())]
  await phone.call('zuser/authentication', form)
  await phone.call('zuser/logoff', {})

  await expect(other.call('user/review', {})).rejects.toThrow('401')
  expect(await azhou.call('ucenter/userview', { waste_id: mei.waste_id })).toMatchObject({ code: 0 })
  expect((await azhou.call('ucenter/same', { keywords: '小美' })).data?.total).toBe(0)
  expect((await world.desk.call('decisions', {})).data).toEqual([])
  expect(world.db.select().from(identities).all()).toEqual([])

  await world.stranger.call('user/sendcaptcha', { mobile, event: 'rlogin' })
  const captcha = world.sms(mobile)[0]!.code
  const { data } = await world.stranger.call('user/captchalogin', { mobile, captcha })
  expect(data?.userinfo.waste_id).not.toBe(mei.waste_id)
  expect(world.db.select().from(users).all()).toHaveLength(3)
})
