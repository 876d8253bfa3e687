import { expect, it } from 'vitest'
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
})

it.each([
  ['请选择兴趣!', {}, ''],
  ['请选择兴趣!', {}, '[]'],
  ['请选择位置!', { delisting_area_code: '370000' }],
  ['缺少称呼!', { delisting_name: ' ' }],
  ['缺少职务!', { delisting_duties: '' }],
  ['宣言填写不正确!', { delisting_bio: '海' }],
  ['宣言填写不正确!', { delisting_describe: '看大海' }],
  ['称呼最多20个字!', { delisting_name: '长'.repeat(21) }],
  [
    '只能发送从相册或表情中选择的文件',
    { delisting_sound: { ...form.delisting_sound, value: 'https://a.example/x' } },
  ],
])('refuses with "%s"', async (msg, wrong, interests = interest_arr) => {
  const world = createWorld()
  const { call } = world.as(world.person({ interest_arr: interests }))
  expect(await call('ucenter/adddelisting', { ...form, ...wrong })).toMatchObject({ code: 0, msg })
})
