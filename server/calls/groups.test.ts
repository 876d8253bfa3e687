import { eq } from 'drizzle-orm'
import { describe, expect, it } from 'vitest'
import { fromJson } from '#contract/jsonText'
import { transact } from '../database'
import { closeAccount } from '../rules/account/closing'
import { createGroup } from '../rules/groups'
import { writeLetter } from '../rules/chat/writing'
import { crowds } from '../tables/groups'
import { moods } from '../tables/moods'
import { type User, users } from '../tables/users'
import { createWorld } from '../world'

function startGroup() {
  const world = createWorld()
  const [mei, bo, lin] = ['小美', '阿波', '小林'].map((nickname) => world.person({ nickname })) as [
    User,
    User,
    User,
  ]
  const given = { crowd_name: '周末爬山', crowd_logo: 'pictures/camp.jpg' }
  const { session_code } = transact(world.db, (work) => createGroup(work, mei, given))
  const names = async (viewer: User) => {
    const { data } = await world.as(viewer).call('letter/crowdinfo', { session_code })
    return data!.members.map(({ user }) => user.nickname)
  }
  const invitations = async (viewer: User, other: User) => {
    const asked = { obj_waste_id: other.waste_id, session_code: 0 }
    const { data } = await world.as(viewer).call('letter/chatinfo', asked)
    return data!.data.map(({ share_msg }) => fromJson(share_msg))
  }
  return { ...world, mei, bo, lin, session_code, names, invitations }
}

it('invites by a letter, whose reader joins once', async () => {
  const { as, wait, mei, bo, session_code, names, invitations } = startGroup()
  const ids = [bo.waste_id, bo.waste_id]
  expect(await as(mei).call('letter/invitecrowd', { session_code, ids })).toMatchObject({ code: 1 })
  const invitation = { scene: 'crowd_invite', title: '周末爬山', crowd_session_code: session_code }
  expect(await invitations(bo, mei)).toMatchObject([invitation])
  expect(await names(bo)).toEqual(['小美'])

  wait(1)
  const asked = { session_code, obj_waste_id: mei.waste_id }
  await Promise.all([as(bo).call('letter/joincrowd', asked), as(bo).call('letter/joincrowd', asked)])
  expect(await names(bo)).toEqual(['小美', '阿波'])

  await as(mei).call('letter/invitecrowd', { session_code, ids })
  expect(await invitations(bo, mei)).toHaveLength(1)
})

it('takes only groups for groups, and invitations only from members', async () => {
  const { as, mei, bo, lin, session_code, invitations } = startGroup()
  const invite = { session_code, ids: [lin.waste_id] }
  expect(await as(bo).call('letter/invitecrowd', invite)).toMatchObject({ code: 0 })
  expect(await invitations(lin, bo)).toEqual([])

  const letter = { obj_waste_id: bo.waste_id, session_code: 0, memo: '你好' }
  const { data } = await as(mei).call('letter/chatadd', letter)
  const talk = { session_code: data!.session_code }
  for (const path of ['letter/crowdinfo', 'letter/joincrowd'] as const)
    expect(await as(lin).call(path, talk)).toMatchObject({ code: 0 })
})

it('opens a group once, with names that the server knows itself', async () => {
  const { db, as, bo } = startGroup()
  for (const keyword of ['运动', '唱歌']) await as(bo).call('label/addmood', { keyword })
  const [sport, music] = (await as(bo).call('map/labellist', {})).data!.data
  const form = {
    title: ' 羽毛球 ',
    describe: '每周三晚上打球',
    purchase_id: 'a',
    label_ids: [sport!, { ...music!, title: '假的' }],
    crowd_labels_ids: '',
    area_code: '420103',
    address: '',
    province_name: '',
    city_name: '',
    area_name: '',
  }
  const open = async (changed: Partial<typeof form>) =>
    (await as(bo).call('letter/createcrowd', { ...form, ...changed })).msg
  expect(await open({ title: '羽 ' })).toBe('信息标题需要超过2个字!')
  expect(await open({ area_code: '999999' })).toBe('请选择群的地区!')
  expect(await open({ label_ids: [{ ...sport!, id: 9999 }] })).toBe('标签不存在或已被删除')
  expect(db.select().from(crowds).all()).toHaveLength(1)

  await open({})
  expect(await open({})).toBe('群聊创建成功')
  const [, crowd, ...others] = db.select().from(crowds).all()
  expect(others).toEqual([])
  const { session_code } = crowd!
  expect((await as(bo).call('letter/crowdinfo', { session_code })).data).toMatchObject({
    crowd_name: '羽毛球',
    crowd_labels: '[{"title":"运动"},{"title":"唱歌"}]',
    crowd_creator: bo.waste_id,
    crowd_user_number: 1,
    now_user: { initiate_disturb: 0 },
  })
})

it('tells members alone what they have settled', async () => {
  const { as, mei, bo, session_code } = startGroup()
  await as(mei).call('letter/setdisturb', { session_code, initiate_disturb: 1 })
  await as(mei).call('letter/chattop', { session_code })
  const own = { now_user: { initiate_disturb: 1 }, user_set: { chat_top: [session_code] } }
  expect((await as(mei).call('letter/crowdinfo', { session_code })).data).toMatchObject(own)

  const { data } = await as(bo).call('letter/crowdinfo', { session_code })
  expect(data).not.toHaveProperty('now_user')
  expect(data).not.toHaveProperty('user_set')
  expect(await as(bo).call('letter/setdisturb', { session_code, initiate_disturb: 1 })).toMatchObject({
    code: 0,
  })
})

it('shows newcomers what is written from their joining on', async () => {
  const { as, mei, bo, session_code } = startGroup()
  const write = (memo: string) => as(mei).call('letter/crowdchatadd', { session_code, memo })
  await write('只说给你们听')
  const join = () => as(bo).call('letter/joincrowd', { session_code })
  const texts = async () => {
    const { data } = await as(bo).call('letter/crowdchatinfo', { session_code, page: 1, pagesize: 10 })
    return data!.data.map(({ memo, join_msg }) => memo || fromJson(join_msg)?.event)
  }
  await join()
  await write('欢迎')
  expect(await texts()).toEqual(['欢迎', 'join'])
  await as(bo).call('letter/outmycrowd', { session_code })
  await write('他走了')
  await join()
  expect(await texts()).toEqual(['join'])
})

it('lists a chat again that a member has deleted, once they look for the group', async () => {
  const { as, mei, session_code } = startGroup()
  const listed = async () => (await as(mei).call('letter/index', {})).data!.data.length
  await as(mei).call('letter/emptychat', { session_code, event: 4 })
  expect(await listed()).toBe(0)
  await as(mei).call('letter/joincrowd', { session_code })
  expect(await listed()).toBe(1)
})

it('lets only the creator change a group and remove others', async () => {
  const { as, mei, bo, lin, session_code, names } = startGroup()
  for (const user of [bo, lin]) await as(user).call('letter/joincrowd', { session_code })
  const remove = async (by: User, { waste_id: obj_waste_id }: User) =>
    (await as(by).call('letter/kickoutcrowd', { session_code, obj_waste_id })).code
  const change = async (by: User, crowd_logo = 'uploads/a.jpg') => [
    (await as(by).call('letter/crowdlogo', { session_code, crowd_logo })).code,
    (await as(by).call('letter/crowddescribe', { session_code, crowd_describe: '🏸' })).code,
  ]
  expect([await remove(bo, lin), await remove(mei, mei), await change(bo)]).toEqual([0, 0, [0, 0]])
  expect(await change(mei, 'https://elsewhere.cn/a.jpg')).toEqual([0, 1])
  expect(await change(mei)).toEqual([1, 1])
  expect([await remove(mei, lin), await remove(mei, lin)]).toEqual([1, 1])
  expect(await names(mei)).toEqual(['小美', '阿波'])
  expect((await as(mei).call('letter/crowdinfo', { session_code })).data).toMatchObject({
    crowd_logo: 'uploads/a.jpg',
    crowd_describe: '🏸',
  })
})

it('passes to the longest member when its creator leaves, and ends with the last one', async () => {
  const { db, as, person, wait, mei, bo, lin, session_code } = startGroup()
  const child = person()
  for (const user of [child, lin, bo]) {
    wait(1)
    await as(user).call('letter/joincrowd', { session_code })
  }
  // Nobody in youth mode could open it.
  db.update(users).set({ young_type: 1 }).where(eq(users.id, child.id)).run()
  const creator = async () => (await as(mei).call('letter/crowdinfo', { session_code })).data?.crowd_creator
  const leave = async (user: User) => (await as(user).call('letter/outmycrowd', { session_code })).code
  const own = { crowd_name: '一起看展', crowd_logo: '' }
  const { session_code: kept } = transact(db, (work) => createGroup(work, mei, own))
  expect([await leave(mei), await leave(mei)]).toEqual([1, 1])
  expect(await creator()).toBe(lin.waste_id)
  expect((await as(mei).call('letter/index', {})).data!.data).toMatchObject([{ session_code: kept }])
  transact(db, (work) => closeAccount(work, lin))
  expect(await creator()).toBe(bo.waste_id)
  expect([await leave(bo), await leave(child), await leave(bo)]).toEqual([1, 1, 1])
  expect(await as(mei).call('letter/joincrowd', { session_code })).toMatchObject({ code: 0 })
})

describe('the list of groups', () => {
  const titles = ['周末爬山', 'Running 夜跑', '一起看展']

  /** The first has a tag, and somebody has just written there; the second has most letters, and a district. */
  function createGroups() {
    const world = createWorld()
    const mei = world.person()
    const mood_id = transact(world.db, (work) => {
      const given = { crowd_logo: 'pictures/camp.jpg' }
      const crowd_labels = JSON.stringify([{ title: '户外' }])
      const crowd_describe = '山'.repeat(5000)
      const hiking = createGroup(work, mei, {
        ...given,
        crowd_labels,
        crowd_describe,
        crowd_name: titles[0]!,
      })
      const running = createGroup(work, mei, { ...given, area_code: '420103', crowd_name: titles[1]! })
      createGroup(work, mei, { ...given, crowd_name: titles[2]! })
      for (const crowd of [running, running, hiking]) writeLetter(work, mei, crowd, { memo: '出发' })
      return work.db.select().from(moods).where(eq(moods.title, '户外')).get()!.id
    })
    return { mood_id, list: world.as(mei) }
  }

  it.each([
    ['the newest first', {}, [2, 1, 0]],
    ['those that talk now first', { heat: 1 }, [0, 1, 2]],
    ['those that talk most first', { heat: 2 }, [1, 0, 2]],
    ['a district', { crowd_code: '420103' }, [1]],
    ['a part of the name', { keyword: '夜跑' }, [1]],
    ['a name in any case', { keyword: 'running' }, [1]],
    ['nothing by what is no name', { keyword: '%' }, []],
  ])('shows %s', async (_, asked, found) => {
    const { data } = await createGroups().list.call('letter/crowdlist', asked)
    expect(data!.data.map(({ crowd_name }) => titles.indexOf(crowd_name))).toEqual(found)
  })

  it('shows those with a tag, and how their descriptions begin', async () => {
    const { mood_id, list } = createGroups()
    const { data } = await list.call('letter/crowdlist', { mood_id })
    expect(data!.data).toMatchObject([{ crowd_name: '周末爬山', crowd_describe: '山'.repeat(50) }])
  })
})
