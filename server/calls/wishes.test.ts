/*
 * Plays the wishing wall through the same calls that a phone makes, in a fresh seeded world for
 * each test. One test writes, lists and deletes wishes, the other looks for room 33189 in the
 * lists of rooms. A code of 1 stands for success and 0 for a refusal.
 */
import { expect, it } from 'vitest'
import { seed } from '../seed/seed'
import { userByAccount } from '../rules/account/accounts'
import { createWorld } from '../world'

const clip = { type: 'audio' as const, value: 'http://localhost/oss/sounds/rain.m4a', audioPlay: true }
const spoken = (seconds: string) => ({ use_voice: 1 as const, pic: { ...clip, seconds } })

it('shows wishes in words and spoken ones, the newest first, which only their authors delete', async () => {
  const { db, as } = createWorld()
  seed(db)
  const [mei, lin] = ['linxiaoxi', 'azhou'].map((name) => as(userByAccount(db, name)!))
  const wish = { room_num: 33_189, type: 1 } as const
  const typed = { ...wish, use_voice: 0 as const, purchase_id: 'a' }
  // A refused request must leave its purchase_id unused, as the same 'a' carries a real wish next.
  expect((await mei!.call('soundroom/addcomment', { ...typed, text: ' ' })).msg).toBe('请输入你的愿望！')
  await mei!.call('soundroom/addcomment', { ...typed, text: '看海[微笑]' })
  await mei!.call('soundroom/addcomment', { ...typed, text: '看海[微笑]' })
  // A recording of 32 seconds is refused, one of 31 is taken.
  expect((await lin!.call('soundroom/addcomment', { ...wish, ...spoken('00:00:32') })).code).toBe(0)
  await lin!.call('soundroom/addcomment', { ...wish, ...spoken('00:00:31') })

  const { data } = await lin!.call('soundroom/wishlist', {})
  expect(data!.data).toHaveLength(32)
  const [voice, text] = data!.data
  // The recording went in as an object and comes back as JSON text.
  expect([voice!.use_voice, JSON.parse(voice!.pic).value]).toEqual([1, clip.value])
  expect(text!.describe).toContain('看海')
  // Lin has to try first: once Mei has deleted the wish, a refusal would prove nothing.
  expect((await lin!.call('soundroom/delwish', { wish_id: text!.id })).code).toBe(0)
  expect((await mei!.call('soundroom/delwish', { wish_id: text!.id })).code).toBe(1)
})

it('keeps its room out of the halls', async () => {
  const { db, as } = createWorld()
  seed(db)
  const { call } = as(userByAccount(db, 'linxiaoxi')!)
  expect((await call('soundroom/roomlist', { search_roomid: '33189' })).data!.data).toEqual([])
  const { data } = await call('soundroom/homecatelist', { pagesize: 100 })
  expect(data!.data.map(({ title }) => title)).not.toContain('许愿墙')
  // Left out of the lists, the room still opens for those who know its number.
  expect((await call('soundroom/getroominfo', { room_id: 33_189 })).code).toBe(1)
})
