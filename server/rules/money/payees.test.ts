import { eq } from 'drizzle-orm'
import { expect, it } from 'vitest'
import { MentorState } from '#contract/mentors'
import { RoomTemplate, SONG_SEATS } from '#contract/rooms'
import type { Refusal } from '../../answer'
import { transact, type Work } from '../../database'
import { seedGifts } from '../../seed/gifts'
import { seedSongs } from '../../seed/songs'
import { blocks } from '../../tables/blocks'
import { game_cards, games } from '../../tables/games'
import { mentors } from '../../tables/mentors'
import { articles } from '../../tables/posts'
import { room_seats } from '../../tables/rooms'
import { type User, users } from '../../tables/users'
import { worldOfRooms } from '../../worldOfRooms'
import { closeAccount } from '../account/closing'
import { openConversation } from '../chat/conversations'
import { wrapPacket } from '../chat/redPackets'
import { balanceOf } from './ledger'

const [ownRoom, otherRoom] = [501, 502]

/** 小美 has money, and 小波 all that somebody can be paid for. */
async function town() {
  const { world, addRoom, addStaff, give } = await worldOfRooms()
  const { db } = world
  const [mei, bo] = [world.person({ nickname: '小美' }), world.person({ nickname: '小波' })]
  const lin = world.person()
  db.update(users).set({ personal_voice_price: 100 }).run()
  transact(db, (work) => {
    seedGifts(work)
    seedSongs(work)
    openConversation(work, mei, bo)
  })
  give(mei, 100_000)
  addRoom(ownRoom, bo, RoomTemplate.song)
  db.insert(room_seats).values({ room_num: ownRoom, place: SONG_SEATS.singer, user_id: bo.id }).run()
  addStaff(ownRoom, lin)
  addRoom(otherRoom, lin)
  const post = db.insert(articles).values({ user_id: bo.id, createtime: 0 }).returning().get()
  const game = { title: '街头扣篮', group_title: '竞技', cate_logo: '', card_bj: '' }
  const category_id = db.insert(games).values(game).returning().get().id
  const card = { user_id: bo.id, category_id, game_nickname: '空心入网' }
  const card_id = db.insert(game_cards).values(card).returning().get().id
  db.insert(mentors).values({ card_id, state: MentorState.offered, price: 1000 }).run()

  const { call } = world.as(mei)
  const obj_waste_id = bo.waste_id
  const gift = { gift_id: 'tea', number: 1, obj_waste_id }
  const greeting = { ...gift, gift_name: '', image: '', obj_nickname: '' }
  const service = { card_id, type: 0, number: 1, remark: '' }
  const coins = { title: '', memo: '', money: 10, pay_type: 1, classify: 0, ta: obj_waste_id }
  const packet = { cents: 100, number: 1, luckwords: '' }
  const executor = [lin, bo].map(({ waste_id }) => ({ waste_id, number: 1, unit_price: 1 }))
  const seated = { gift_id: 'tea', gift_number: 1, executor }
  const order = (await call('gift/roombrushgifts', { ...gift, scene_id: ownRoom, event: 1 })).data!
  const named = { gift_record_id: order, room_num: ownRoom, needer_id: mei.waste_id, executor }

  const payments = {
    'a gift on the profile': () => call('gift/viewuserbrushgifts', gift),
    'a gift in the chat': () => call('gift/chatboxbrushgifts', { ...gift, scene_id: 0 }),
    'a greeting': () => call('ucenter/brushgiftstalk', greeting),
    'a gift for a post': () => call('gift/articlebrushgifts', { ...gift, scene_id: post.id }),
    'a gift in a room': () =>
      call('soundroom/roomgiftorders', { ...seated, scene_id: otherRoom, executor: [executor[1]!] }),
    'services of several in a room': () => call('soundroom/roomgiftorders', { ...seated, scene_id: ownRoom }),
    'an order that staff gives': () => world.as(lin).call('soundroom/createorder', named),
    'a song': () => call('soundroom/ordersong', { room_num: ownRoom, order: [{ id: 1 }] }),
    'a service': () => call('ucenter/payedmentor', { ...service, pay_type: 0 }),
    'a service by Alipay': () => call('ucenter/payedmentor', { ...service, pay_type: 2 }),
    'star coins': () => call('account/order', coins),
    'a red packet': async () => {
      const send = (work: Work) => wrapPacket(work, mei, openConversation(work, mei, bo), packet)
      return { code: 1, msg: '', data: transact(db, send) }
    },
    'a call': () => call('voice/createvoiceroom', { accept_waste_id: obj_waste_id, session_code: 0 }),
  }
  /** What the payer hears, one after the other; nothing where it is paid. */
  async function payAll() {
    const heard: Record<string, string> = {}
    for (const [goods, pay] of Object.entries(payments)) {
      const { code, msg } = await pay().catch((refusal: Refusal) => ({ ...refusal, msg: refusal.message }))
      heard[goods] = code === 1 ? '' : msg
    }
    return heard
  }
  return { world, mei, bo, payAll, all: Object.keys(payments) }
}

const block = (by: User, other: User) => (work: Work) =>
  work.db.insert(blocks).values({ user_id: by.id, blocked_id: other.id, created_at: 0 }).run()

it('pays somebody who is there, whatever for', async () => {
  const { payAll, all } = await town()
  expect(await payAll()).toEqual(Object.fromEntries(all.map((goods) => [goods, ''])))
})

it.each<[string, (mei: User, bo: User) => (work: Work) => unknown, RegExp]>([
  ['has closed the account', (_, bo) => (work) => closeAccount(work, bo), /./],
  [
    'is in youth mode',
    (_, bo) => (work) => work.db.update(users).set({ young_type: 1 }).where(eq(users.id, bo.id)).run(),
    /^小波不|^青少年模式下不能语音通话/,
  ],
  ['has blocked the payer', (mei, bo) => block(bo, mei), /^小波不/],
  ['is blocked by the payer', block, /^小波在你的黑名单中|^小波不能接/],
])('pays nobody who %s, and says of whom it speaks', async (_, change, told) => {
  const { world, mei, bo, payAll, all } = await town()
  const before = balanceOf(world.db, mei)
  transact(world.db, change(mei, bo))
  expect(await payAll()).toEqual(Object.fromEntries(all.map((goods) => [goods, expect.stringMatching(told)])))
  expect(balanceOf(world.db, mei)).toBe(before)
})
