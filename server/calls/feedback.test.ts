import { expect, it } from 'vitest'
import { transact } from '../database'
import { createGroup } from '../rules/groups'
import { room_bans } from '../tables/rooms'
import { createWorld } from '../world'
import { worldOfRooms } from '../worldOfRooms'

const sent = {
  title: '',
  cate_id: '2',
  cate_title: '存在欺诈骗钱行为',
  pic: [{ type: 'img' as const, value: 'uploads/a.jpg', toppic: '', original: '' }],
  describe: '让我先转账',
  session_code: 0,
}

it('takes a report to an operator, whose decision both users learn of', async () => {
  const world = createWorld()
  const [mei, bo] = [world.person({ nickname: '小美' }), world.person({ nickname: '阿波' })]
  for (const user of [mei, bo]) await world.as(user).call('user/savecid', { cid: user.nickname })
  const latest = async (user: typeof mei) =>
    (await world.as(user).call('notice/mynotice', {})).data!.data[0]!.memo
  const report = { ...sent, obj_waste_id: bo.waste_id }
  expect((await world.as(mei).call('zuser/addfeedback', { ...report, session_code: 7 })).code).toBe(0)
  // The first answer gets lost.
  for (const purchase_id of ['a', 'a'])
    expect((await world.as(mei).call('zuser/addfeedback', { ...report, purchase_id })).code).toBe(1)

  const [decision, ...others] = (await world.desk.call('decisions', {})).data!
  expect(others).toEqual([])
  expect(decision).toMatchObject({
    nickname: '小美',
    lines: [`被举报人：阿波 (${bo.waste_id})`, '分类：存在欺诈骗钱行为', '描述：让我先转账'],
    pictures: ['/oss/uploads/a.jpg'],
  })
  await world.desk.call('decisions', { id: decision!.id, accept: true, reason: '' })
  expect(await latest(mei)).toContain('你举报的阿波经核实确有违规')
  expect(await latest(bo)).toContain('经核实确有违规')
  for (const user of [mei, bo])
    expect(world.pushes(user.nickname)).toMatchObject([{ content: await latest(user) }])
})

it('shows the operator no files but those of the bucket', async () => {
  const world = createWorld()
  const mei = world.as(world.person())
  const told = { title: '看这里', describe: '', purchase_id: 'a' }
  for (const value of [
    'https://elsewhere.example/counter.gif',
    '../api/user/review',
    '/assets/pictures/a.jpg',
  ]) {
    const pic = [{ ...sent.pic[0]!, value }]
    expect(await mei.call('zuser/addfeedback', { ...told, level_id: 0, pic })).toMatchObject({ code: 0 })
    const report = { ...sent, pic, obj_waste_id: world.person().waste_id }
    expect(await mei.call('zuser/addfeedback', report)).toMatchObject({ code: 0 })
  }
  expect((await world.desk.call('decisions', {})).data).toEqual([])
})

it('takes no more reports of somebody while twenty wait', async () => {
  const world = createWorld()
  const [mei, obj_waste_id] = [world.as(world.person()), world.person().waste_id]
  const report = async () => (await mei.call('zuser/addfeedback', { ...sent, obj_waste_id })).code
  for (let reports = 0; reports < 20; reports++) expect(await report()).toBe(1)
  expect(await report()).toBe(0)

  const [decision] = (await world.desk.call('decisions', {})).data!
  await world.desk.call('decisions', { id: decision!.id, accept: false, reason: '' })
  expect(await report()).toBe(1)
})

it('names the group in a report of one, and tells whoever runs it', async () => {
  const world = createWorld()
  const [mei, bo] = [world.person(), world.person()]
  const given = { crowd_name: '羽毛球', crowd_logo: '' }
  const { session_code } = transact(world.db, (work) => createGroup(work, bo, given))
  expect((await world.as(mei).call('zuser/addfeedback', sent)).code).toBe(0)
  expect((await world.as(mei).call('zuser/addfeedback', { ...sent, session_code })).code).toBe(1)
  const [decision] = (await world.desk.call('decisions', {})).data!
  expect(decision!.lines[0]).toBe(`被举报群聊：羽毛球 (${session_code})`)
  await world.desk.call('decisions', { id: decision!.id, accept: true, reason: '' })
  const { data } = await world.as(bo).call('notice/mynotice', {})
  expect(data!.data[0]!.memo).toContain('群聊羽毛球被举报，经核实确有违规')
})

it('names the room in a report of one, and tells its owner', async () => {
  const { world, addRoom } = await worldOfRooms()
  const [mei, bo] = [world.person(), world.person()]
  addRoom(500, bo)
  world.db.insert(room_bans).values({ room_num: 500, user_id: mei.id, kind: 'enter' }).run()
  const report = { ...sent, type: 3, session_code: 500 }
  expect((await world.as(mei).call('zuser/addfeedback', report)).code).toBe(1)
  const [decision] = (await world.desk.call('decisions', {})).data!
  expect(decision!.lines[0]).toBe('被举报房间：晚安 (500)')
  await world.desk.call('decisions', { id: decision!.id, accept: true, reason: '' })
  const { data } = await world.as(bo).call('notice/mynotice', {})
  expect(data!.data[0]!.memo).toContain('房间晚安被举报，经核实确有违规')
})

it('keeps a suggestion once for an operator, who thanks for it', async () => {
  const world = createWorld()
  const mei = world.as(world.person())
  const empty = { title: '', level_id: 0 as const, pic: [], describe: '' }
  expect(await mei.call('zuser/addfeedback', empty)).toMatchObject({ code: 0, msg: '请填写建议标题或描述' })

  const suggestion = {
    purchase_id: 'a',
    title: '夜间模式',
    level_id: '2' as const,
    pic: sent.pic,
    describe: '',
  }
  for (let tries = 0; tries < 2; tries++)
    expect(await mei.call('zuser/addfeedback', suggestion)).toMatchObject({ code: 1 })
  const { data } = await world.desk.call('decisions', {})
  expect(data).toMatchObject([{ lines: ['标题：夜间模式', '分级：高'], pictures: ['/oss/uploads/a.jpg'] }])

  await world.desk.call('decisions', { id: data![0]!.id, accept: true, reason: '' })
  const notices = await mei.call('notice/mynotice', {})
  expect(notices.data!.data[0]!.memo).toContain('你的建议已被采纳')
})
