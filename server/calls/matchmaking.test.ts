import { expect, it, test } from 'vitest'
import { saveMatchmaking } from '../rules/matchmaking/matchmaking'
import { createWorld } from '../world'

const interest_arr = JSON.stringify([{ id: 1, title: '旅行' }])

const form = {
  delisting_name: '小溪',
  delisting_duties: '插画师',
  delisting_bio: '看海',
  delisting_describe: '一起看海',
  delisting_marriage: 2,
  delisting_height: 165,
  delisting_education: 4,
  delisting_income: 8,
  delisting_sound: { type: 'audio' as const, value: 'sound/me.m4a', seconds: '00:00:05', audioPlay: true },
  delisting_area_code: '370212',
  delisting_address: '',
  delisting_province_name: '',
  delisting_city_name: '',
  delisting_area_name: '',
}

it('keeps the profile as it was sent, beside a portrait that came before', async () => {
  const world = createWorld()
  const { call } = world.as(world.person({ interest_arr, area_code: '420103' }))
  const record = async () => (await call('user/review', {})).data!.userinfo

  expect(await record()).toMatchObject({ delisting_education: 2, delisting_name: '' })
  expect((await call('ucenter/adddelisting', form)).msg).toContain('上传照片')
  await call('ucenter/changedelistingportrait', { delisting_portrait: 'avatar/1.jpg' })
  expect((await call('ucenter/adddelisting', form)).msg).toBe('提交成功')
  const saved = await record()
  expect(saved).toMatchObject({
    ...form,
    delisting_portrait: 'avatar/1.jpg',
    delisting_address: '山东省青岛市崂山区',
    delisting_province_name: '山东省',
    delisting_city_name: '青岛市',
    delisting_area_name: '崂山区',
    delisting_sound: JSON.stringify(form.delisting_sound),
    area_code: '420103',
  })

  await call('ucenter/adddelisting', { ...form, delisting_area_code: '370212002' })
  expect(await record()).toMatchObject({
    delisting_area_code: '370212002',
    delisting_address: '山东省青岛市崂山区沙子口街道',
  })
})

it.each([
  ['请选择兴趣!', {}, ''],
  ['请选择兴趣!', {}, '[]'],
  ['请选择位置!', { delisting_area_code: '370000' }],
  ['请选择位置!', { delisting_area_code: '370212999' }],
  ['缺少称呼!', { delisting_name: ' ' }],
  ['缺少职务!', { delisting_duties: '' }],
  ['宣言填写不正确!', { delisting_bio: '海' }],
  ['宣言填写不正确!', { delisting_describe: '看大海' }],
  ['称呼最多20个字！', { delisting_name: '长'.repeat(21) }],
  [
    '只能发送从相册或表情中选择的文件',
    { delisting_sound: { ...form.delisting_sound, value: 'https://a.example/x' } },
  ],
])('refuses with "%s"', async (msg, wrong, interests = interest_arr) => {
  const world = createWorld()
  const { call } = world.as(world.person({ interest_arr: interests }))
  expect(await call('ucenter/adddelisting', { ...form, ...wrong })).toMatchObject({ code: 0, msg })
})

// The clock stands at the first of May 2026.
test.each([
  ['26 to 30', { end_year: '2000-05-01', start_year: '1996-05-01' }, ['30 and a half', '26 today']],
  ['31 to 35', { end_year: '1995-05-01', start_year: '1991-05-01' }, ['31 today']],
  ['from 50', { start_year: '1976-05-01' }, ['50 today']],
  ['to 155', { end_height: 0, start_height: 155 }, ['30 and a half']],
  ['156 to 170', { end_height: 156, start_height: 170 }, ['31 today', '26 today']],
  ['from 200', { start_height: 200 }, ['50 today']],
  ['women in Zhejiang', { gender: 1, area_code: '330000' }, ['31 today']],
])('the dating list finds %s', async (_, wanted, names) => {
  const world = createWorld()
  const people = [
    ['50 today', '1976-05-01', 200, 2, '330106'],
    ['31 today', '1995-05-01', 170, 1, '330106'],
    ['30 and a half', '1995-11-01', 155, 1, '110101'],
    ['26 today', '2000-05-01', 156, 2, '330106'],
    ['25', '2000-05-02', 180, 0, '510107'],
  ] as const
  for (const [nickname, birthday, delisting_height, gender, delisting_area_code] of people)
    saveMatchmaking(world.db, world.person({ nickname, birthday, gender }), {
      delisting_name: nickname,
      delisting_portrait: 'avatar/1.jpg',
      delisting_height,
      delisting_area_code,
    })
  for (const begun of [{ delisting_name: '没有照片' }, { delisting_portrait: 'avatar/2.jpg' }])
    saveMatchmaking(world.db, world.person({ birthday: '1995-06-01' }), begun)
  const { data } = await world.as(world.person()).call('ucenter/delistinglist', wanted)
  expect(data!.data.map(({ nickname }) => nickname).toSorted()).toEqual(names.toSorted())
})

test('the dating list begins with the newest profile, however old its account is', async () => {
  const world = createWorld()
  const [old, young] = [world.person(), world.person()]
  for (const user of [young, old]) {
    saveMatchmaking(world.db, user, { delisting_name: '小林', delisting_portrait: 'avatar/1.jpg' })
    world.wait(60)
  }
  saveMatchmaking(world.db, young, { delisting_bio: '你好' })
  const { data } = await world.as(world.person()).call('ucenter/delistinglist', {})
  expect(data!.data.map(({ waste_id }) => waste_id)).toEqual([old.waste_id, young.waste_id])
})
