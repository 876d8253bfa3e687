import { expect, it } from 'vitest'
import type { Mood } from '#contract/label'
import { transact } from '../database'
import { closeAccount } from '../rules/account/closing'
import { createGroup } from '../rules/groups'
import { seedMoods } from '../seed/moods'
import type { User } from '../tables/users'
import { createWorld } from '../world'

function createTaggers() {
  const world = createWorld()
  const [mei, lin] = [world.person(), world.person()]
  const add = (user: User, keyword: string) => world.as(user).call('label/addmood', { keyword })
  const own = async (user: User, keyword = '') =>
    (await world.as(user).call('label/mymoodlist', { keyword })).data!.data
  const ranking = async (keyword = '') =>
    (await world.as(mei).call('label/moodlist', { keyword })).data!.data.map(
      ({ title, use_number }) => `${title} ${use_number}`,
    )
  const use = (user: User, mood_id: number) =>
    world.as(user).call('label/usemood', { mood_id, color: '#f36' })
  const labelOf = async (user: User) =>
    (await world.as(user).call('user/review', {})).data!.userinfo.use_label
  return { ...world, mei, lin, add, own, ranking, use, labelOf }
}

it('ranks tags by how many carry them, and keeps one as long as somebody has it', async () => {
  const { db, as, mei, lin, add, own, ranking, use, labelOf } = createTaggers()
  await add(mei, '爱打球')
  await add(mei, '爱看海')
  await add(mei, '爱看海')
  await add(lin, ' 爱看海 ')
  expect(await ranking()).toEqual(['爱打球 0', '爱看海 0'])
  const [sea, ball] = (await own(mei, '爱')) as [Mood, Mood]
  expect(await own(lin)).toEqual([sea])

  await use(mei, ball.id)
  await use(mei, sea.id)
  await use(lin, sea.id)
  expect(await ranking()).toEqual(['爱看海 2', '爱打球 0'])
  expect(await ranking('看')).toEqual(['爱看海 2'])

  const remove = (user: User, mood_id: number) => as(user).call('label/mymooddel', { mood_id })
  // Somebody else's.
  await remove(lin, ball.id)
  await remove(mei, sea.id)
  expect([await labelOf(mei), await labelOf(lin)]).toEqual(['', '{"title":"爱看海","label_bg":"f36"}'])
  expect(await ranking()).toEqual(['爱看海 1', '爱打球 0'])

  await remove(mei, ball.id)
  transact(db, (work) => closeAccount(work, lin))
  expect(await ranking()).toEqual(['爱看海 0'])
})

it('counts the groups with a tag, and keeps it as long as there is one', async () => {
  const { db, as, mei, add, own, ranking } = createTaggers()
  await add(mei, '爬山')
  const [mood] = (await own(mei)) as [Mood]
  const { session_code } = transact(db, (work) =>
    createGroup(work, mei, { crowd_name: '周末', crowd_logo: '', crowd_labels: JSON.stringify([mood]) }),
  )
  await as(mei).call('label/mymooddel', { mood_id: mood.id })
  expect(await ranking()).toEqual(['爬山 1'])
  await as(mei).call('letter/outmycrowd', { session_code })
  expect(await ranking()).toEqual(['爬山 0'])
})

it.each([
  ['', '请输入合规标签名称!'],
  ['  ', '请输入合规标签名称!'],
  ['七个字的标签名', ''],
  ['八个字的标签名称', '标签名称最大长度7位!'],
  ['😀😀😀😀', '标签名称最大长度7位!'],
])('takes the name "%s" or says why not', async (keyword, msg) => {
  const { mei, add } = createTaggers()
  expect(await add(mei, keyword)).toMatchObject({ code: msg ? 0 : 1, msg })
})

it('lets no style of somebody else onto a profile', async () => {
  const { as, mei, add, own, labelOf } = createTaggers()
  await add(mei, '爱打球')
  const [mood] = await own(mei)
  const color = '#fff;background:url(//elsewhere)' as '#f36'
  expect(await as(mei).call('label/usemood', { mood_id: mood!.id, color })).toMatchObject({ code: 0 })
  expect(await labelOf(mei)).toBe('')
})

it('knows the tags that users had before there was a list', async () => {
  const { db, ranking, person } = createTaggers()
  const use_label = JSON.stringify({ title: '想去看海', label_bg: '2fa8a0' })
  person({ use_label })
  person({ use_label })
  db.run('delete from moods')
  transact(db, seedMoods)
  expect((await ranking())[0]).toBe('想去看海 2')
})
