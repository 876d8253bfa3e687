import { expect, it, vi } from 'vitest'
import type { LetterMedia, LetterPage } from '#contract/letter'
import { transact } from '../database'
import { seedGifts } from '../seed/gifts'
import { settings } from '../settings'
import { blocks } from '../tables/blocks'
import type { User } from '../tables/users'
import { createWorld } from '../world'

function pair() {
  const world = createWorld()
  const [mei, bo] = [world.person({ nickname: '小美' }), world.person({ nickname: '阿波' })]
  const phones = { mei: world.as(mei), bo: world.as(bo) }
  const write = async (from: keyof typeof phones, to: User, memo: string, more = {}) => {
    const fields = { obj_waste_id: to.waste_id, session_code: 0, memo, ...more }
    return phones[from].call('letter/chatadd', fields)
  }
  const read = async (who: keyof typeof phones, other: User, page = 1) => {
    const fields = { obj_waste_id: other.waste_id, session_code: 0, page }
    const { data } = await phones[who].call('letter/chatinfo', fields)
    return data!
  }
  return { world, mei, bo, phones, write, read }
}

it('keeps one conversation for a pair, whoever writes first', async () => {
  const { mei, bo, write, read } = pair()
  const [first, second] = await Promise.all([write('mei', bo, '你好'), write('bo', mei, '在吗')])
  expect(second.data!.session_code).toBe(first.data!.session_code)
  expect((await read('mei', bo)).data.map(({ memo }) => memo).toSorted()).toEqual(['你好', '在吗'])
})

it('lets nobody write to themselves', async () => {
  const { mei, phones, write } = pair()
  expect(await write('mei', mei, '你好')).toMatchObject({ code: 0, msg: '不能给自己发消息' })
  expect((await phones.mei.call('letter/index', {})).data!.total).toBe(0)
})

it('counts letters until their receiver loads them', async () => {
  const { mei, bo, phones, write, read } = pair()
  await write('mei', bo, '一')
  await write('mei', bo, '二')
  const unread = async () => (await phones.bo.call('letter/unread', {})).data
  expect(await unread()).toBe(2)
  expect((await phones.mei.call('letter/unread', {})).data).toBe(0)
  await read('mei', bo)
  expect(await unread()).toBe(2)
  await read('bo', mei)
  expect(await unread()).toBe(0)
  expect((await read('mei', bo)).data[0]!.is_read).toBe(1)
})

it('shows a refused letter to its sender only', async () => {
  const { world, mei, bo, phones, write, read } = pair()
  world.db.insert(blocks).values({ user_id: bo.id, blocked_id: mei.id, created_at: 0 }).run()
  expect((await write('mei', bo, '在吗')).data!.state).toBe(-1)
  expect((await read('mei', bo)).total).toBe(1)
  expect((await phones.bo.call('letter/unread', {})).data).toBe(0)
  expect((await read('bo', mei)).total).toBe(0)
})

it('stores a letter once that is sent again', async () => {
  const { mei, bo, write, read } = pair()
  const [first, again] = [
    await write('mei', bo, '一', { draft_id: 'x' }),
    await write('mei', bo, '一', { draft_id: 'x' }),
  ]
  await write('bo', mei, '二', { draft_id: 'x' })
  expect(again.data!.id).toBe(first.data!.id)
  expect((await read('mei', bo)).total).toBe(2)
})

it('takes no corrected letter beside one that has arrived before it was taken back', async () => {
  const { bo, write } = pair()
  await write('mei', bo, '周六见', { draft_id: 'arrived' })
  const correct = (replaces: string[]) => write('mei', bo, '周日见', { draft_id: 'new', replaces })
  expect(await correct(['lost', 'arrived'])).toMatchObject({
    code: 0,
    msg: expect.stringContaining('已经发出'),
  })
  expect(await correct(['lost'])).toMatchObject({ code: 1 })
})

it('carries a greeting as it was paid, and only once', async () => {
  const { world, mei, bo, phones, write } = pair()
  await world.desk.call('coins', { waste_id: mei.waste_id, amount: 100 })
  transact(world.db, seedGifts)
  const { data } = await phones.mei.call('gift/index', { classify: 2 })
  const { gift_id, title } = data!.data[0]!
  const gift = {
    gift_id,
    gift_name: '游艇',
    image: '',
    number: 1,
    obj_waste_id: bo.waste_id,
    obj_nickname: '',
  }
  expect((await write('mei', bo, '', { gifts: gift })).code).toBe(0)
  await phones.mei.call('ucenter/brushgiftstalk', gift)

  const letter = (await write('mei', bo, '', { gifts: gift })).data!
  expect(JSON.parse(letter.gifts)).toMatchObject({ gift_name: title, number: 1, obj_nickname: '阿波' })
  expect((await write('mei', bo, '', { gifts: gift })).msg).toBe('没有找到已付款的礼物')
})

it('takes no letter that is blank, or too long to be shown', async () => {
  const { bo, write } = pair()
  expect((await write('mei', bo, ' \n\u3000\u200B\u2800')).msg).toBe('不能发送空白消息')
  const long = '长'.repeat(200)
  expect((await write('mei', bo, long)).msg).toBe('最多输入180个字')
})

it('shows the text that was checked, whatever its phone makes of it', async () => {
  const { bo, write } = pair()
  const describe = [{ name: 'div', children: [{ name: 'text', text: '假的' }] }]
  const letter = (await write('mei', bo, '真的[微笑]', { describe })).data!
  const smile = { src: 'http://localhost/assets/play/emojis/fluent/slightly-smiling-face.webp' }
  expect(JSON.parse(letter.describe)).toEqual([
    {
      name: 'div',
      children: [
        { name: 'text', text: '真的' },
        { name: 'img', attrs: smile },
      ],
    },
  ])
})

const [here, elsewhere] = ['http://localhost', 'http://192.168.1.5:8080']
const film = (value: string): LetterMedia => {
  return { type: 'video', value, toppic: `${here}/oss/cover/a.jpg`, original: '', seconds: '00:00:04' }
}

const lake = { address: '西湖', longitude: '120.143222', latitude: '30.236064', width: 30, height: 30 }

it('names files by the name that each phone knows the server by', async () => {
  const { world, mei, bo, phones, write } = pair()
  const sent = { images: `${here}/assets/play/gifs/hello.webp`, pic: film(`${here}/oss/video/a.mp4`) }
  const letter = (await write('mei', bo, '', sent)).data!
  expect([letter.images, JSON.parse(letter.pic)]).toEqual([sent.images, sent.pic])

  const asked = `${elsewhere}/api/letter/chatinfo?obj_waste_id=${mei.waste_id}&session_code=0`
  const answer = await world.app.request(asked, { headers: { token: phones.bo.token } })
  const [received] = ((await answer.json()) as { data: LetterPage }).data.data
  expect(received!.images).toBe(`${elsewhere}/assets/play/gifs/hello.webp`)
  expect(JSON.parse(received!.pic)).toMatchObject({
    value: `${elsewhere}/oss/video/a.mp4`,
    toppic: `${elsewhere}/oss/cover/a.jpg`,
  })
})

it.each([
  { images: 'https://elsewhere.example/a.jpg' },
  { pic: film('https://elsewhere.example/a.mp4') },
  { location: { ...lake, covers: [{ ...lake, iconPath: 'https://elsewhere.example/a.png' }] } },
])('leads nobody to another server by %o', async (sent) => {
  const { bo, write } = pair()
  const refused = { code: 0, msg: '只能发送从相册或表情中选择的文件' }
  expect(await write('mei', bo, '', sent)).toMatchObject(refused)
})

it('takes GIFs of a catalogue that lies elsewhere', async () => {
  const gif = 'https://gifs.example/moving/hello.gif'
  const { bo, write } = pair()
  vi.spyOn(settings, 'gifCatalogue', 'get').mockReturnValue('https://gifs.example/list.json')
  expect((await write('mei', bo, '', { images: gif })).data!.images).toBe(gif)
})
