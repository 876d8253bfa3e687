import { expect, it } from 'vitest'
import type { UserInfo } from '#contract/user'
import { decipher } from '../rules/account/passwords'
import type { User } from '../tables/users'
import { createWorld } from '../world'

/** A user with a phone, and what the server says of them. */
function createUser(given: Partial<User> = {}) {
  const world = createWorld()
  const user = world.person({ mobile: '13912345678', ...given })
  const { call } = world.as(user)
  const record = async () => (await call('user/review', {})).data!.userinfo
  async function codeFor(mobile: string, event = 'changemobile') {
    await call('user/sendcaptcha', { mobile, event })
    return world.sms(mobile)[0]!.code
  }
  return { world, user, call, record, codeFor }
}

it('changes gender, birthday and signature, one at a time and nothing else', async () => {
  const { call, record } = createUser()
  for (const info of [{ gender: 1 }, { birthday: '2000-03-21' }, { bio: '50% & #1=好' }]) {
    expect((await call('ucenter/infochange', info)).code).toBe(1)
    expect(await record()).toMatchObject(info)
  }
  const before = await record()
  for (const info of [
    { gender: 3 },
    { birthday: '2026-05-02' },
    { birthday: '2001-02-29' },
    { bio: '长'.repeat(201) },
    { nickname: '管理员' },
    { bio: '好', young_type: 1 },
  ])
    await call('ucenter/infochange', info as { gender: number })
  expect(await record()).toEqual({ ...before, bio: '好', bio_count: before.bio_count - 1 })
})

it('counts changed signatures by the month, and the same one sent twice once', async () => {
  const { world, call, record } = createUser()
  const { bio_count } = await record()
  const save = async (bio: string) => (await call('ucenter/infochange', { bio })).msg
  for (let change = 0; change < bio_count; change++) {
    await save(`第${change}版`)
    expect(await save(`第${change}版`)).toBe('修改成功')
  }
  expect(await save('再改一次')).toBe('本月修改个性签名的次数已用完!')
  world.wait(31 * 86_400)
  expect(await save('再改一次')).toBe('修改成功')
})

it('takes pictures from its own bucket only', async () => {
  const { call, record } = createUser()
  await call('ucenter/changeavatar', { avatar_url: 'picture/me.jpg' })
  await call('ucenter/changecenterbj', { personal_center_bj: 'picture/sea.jpg' })
  const stranger = 'https://elsewhere.example/counter.gif'
  expect((await call('ucenter/changeavatar', { avatar_url: stranger })).code).toBe(0)
  expect((await call('ucenter/changecenterbj', { personal_center_bj: stranger })).code).toBe(0)
  expect(await record()).toMatchObject({ avatar: 'picture/me.jpg', personal_center_bj: 'picture/sea.jpg' })
})

it('knows the names of a region itself, and asks an operator who may manage it', async () => {
  const { world, call, record } = createUser()
  const claimed = { address: '月球', province_name: '月球', city_name: '月球', area_name: '月球' }
  await call('ucenter/setuserarea', { area_code: '420103', ...claimed })
  const names = { province_name: '湖北省', city_name: '武汉市', area_name: '江汉区' }
  expect(await record()).toMatchObject({ area_code: '420103', address: '湖北省武汉市江汉区', ...names })
  for (const area_code of ['999999', 'constructor'])
    expect((await call('ucenter/setuserarea', { area_code, ...claimed })).code).toBe(0)

  const apply = async (area_code: string) => (await call('ucenter/areamanage', { area_code })).msg
  expect(await apply('')).toBe('请选择所属地区！')
  expect(await apply('420103')).toBe('申请已提交，请等待审核！')
  expect(await apply('420103')).toBe('你的申请正在审核，请耐心等待！')
  const [decision] = (await world.desk.call('decisions', {})).data!
  await world.desk.call('decisions', { id: decision!.id, accept: true })
  const { data } = (await call('notice/mynotice', { page: 1 })).data!
  expect(data[0]!.memo).toContain('湖北省武汉市江汉区的申请已通过')
})

it.each([
  ['  ', '昵称不能为空!'],
  ['\u200b\u3164', '昵称不能为空!'],
  ['一二三四五六七八九十一', '昵称超出限制长度!'],
  ['😀😀😀😀😀', ''],
])('answers "%s" for a nickname with "%s"', async (name, msg) => {
  expect((await createUser().call('ucenter/changename', { name })).msg).toBe(msg)
})

it('lets a nickname be changed as often as is free, and once more for each watched video', async () => {
  const { world, user, call, record } = createUser({ nickname: '小美' })
  const rename = async (name: string) => (await call('ucenter/changename', { name })).code
  const earn = async (type: number) => (await call('uniad/overad', { code: 'change_name', type })).code
  const start = async () =>
    (await world.ads.call('start', { userId: user.waste_id, extra: 'change_name' })).data!

  // The second answer was lost: the same name again is no change.
  expect([await rename('美美'), await rename('美美'), await rename('小美')]).toEqual([1, 1, 0])
  expect(await earn(1)).toBe(0)
  const play = await start()
  expect(await earn(1)).toBe(0)
  await world.ads.call('end', { play })
  expect([await earn(0), await earn(1), await earn(1)]).toEqual([0, 1, 0])
  expect((await record()).nickname_free_count).toBe(1)
  expect(await rename('小美')).toBe(1)
})

it('binds a number that its user has proved and nobody else has', async () => {
  const { world, call, codeFor, record } = createUser()
  const bind = async (mobile: string, captcha: string) =>
    (await call('user/changemobile', { mobile, captcha })).msg

  const [free, taken] = ['13800000001', '13800000002']
  world.person({ mobile: taken })
  expect(await bind(taken, await codeFor(taken))).toBe('该手机号已绑定其他账号！')
  expect(await bind(free, await codeFor(free, 'rlogin'))).toBe('验证码已失效，请重新获取')
  world.wait(60)
  const code = await codeFor(free)
  expect(await bind('13800000003', code)).toBe('验证码已失效，请重新获取')
  // The answer was lost, and the user taps again.
  expect([await bind(free, code), await bind(free, code)]).toEqual(['', ''])

  const { data } = await call('ucenter/getmobile', {})
  expect(data!.mobile).not.toContain(free)
  expect([decipher(data!.mobile), data!.count]).toEqual([free, 2])
  expect(await record()).toMatchObject<Partial<UserInfo>>({ mobile: free, state: 1 })
})
