import { beforeEach, expect, it } from 'vitest'
import { transact } from '../database'
import { closeAccount } from '../rules/account/closing'
import type { User } from '../tables/users'
import { createWorld } from '../world'

let world: ReturnType<typeof createWorld>
let [mei, bo, lin]: User[] = []

beforeEach(() => {
  world = createWorld()
  ;[mei, bo, lin] = ['小美', '阿波', '小林'].map((nickname) => world.person({ nickname }))
})

const phone = (user?: User) => world.as(user!)

async function write(from: User | undefined, to: User | undefined, memo: string) {
  const sent = { obj_waste_id: to!.waste_id, session_code: 0, memo }
  return (await phone(from).call('letter/chatadd', sent)).data!
}

async function history(user?: User, other?: User) {
  const asked = { session_code: 0, obj_waste_id: other!.waste_id }
  return (await phone(user).call('letter/chatinfo', asked)).data!
}
const list = async (user?: User) => (await phone(user).call('letter/index', {})).data!.data
const texts = async (user?: User) => (await list(user)).map(({ memo }) => memo)

it('lists each conversation once by its last letter, the latest first and pinned ones on top', async () => {
  const { session_code } = await write(bo, mei, '一')
  await write(lin, mei, '二')
  await write(mei, lin, '三')
  expect(await texts(mei)).toEqual(['三', '一'])
  expect((await list(mei)).map((row) => row.no_read_number)).toEqual([1, 1])

  await phone(mei).call('letter/chattop', { session_code })
  await phone(mei).call('letter/chatdisturb', { session_code })
  await phone(mei).call('favorite/create', { classify: 1, target_id: bo!.waste_id })
  expect((await list(mei))[0]).toMatchObject({ memo: '一', is_top: 1, accept_disturb: 1, accept_care: 1 })
  expect((await list(bo))[0]).toMatchObject({ is_top: 0, initiate_disturb: 0, accept_disturb: 0 })

  await phone(mei).call('letter/chattopcancel', { session_code })
  expect(await texts(mei)).toEqual(['三', '一'])
})

it('empties a history for one of the two only', async () => {
  const { session_code } = await write(bo, mei, '一')
  await phone(mei).call('letter/emptychat', { session_code })
  // Its number stays known, since the settings go by it.
  expect(await history(mei, bo)).toMatchObject({ total: 0, session_code })
  expect(await history(bo, mei)).toMatchObject({ total: 1, session_code })
  expect(await list(mei)).toMatchObject([{ no_read_number: 0, empty_show: [mei!.waste_id] }])
  expect(await list(bo)).toMatchObject([{ empty_show: [] }])
})

it('knows the conversation of whoever has not written in it, and no longer lists it', async () => {
  const codeWith = async (user?: User, other?: User) =>
    (await phone(user).call('letter/sessioncode', { waste_id: other!.waste_id })).data
  const { id, session_code } = await write(bo, mei, '一')
  await phone(mei).call('letter/emptychat', { session_code, event: 4, letter_id: id })
  expect(await list(mei)).toEqual([])
  expect([await codeWith(mei, bo), await codeWith(mei, lin)]).toEqual([session_code, 0])
})

it('removes a row until there is a letter that its user has not seen', async () => {
  const { id, session_code } = await write(bo, mei, '一')
  const remove = (letter_id: number) =>
    phone(mei).call('letter/emptychat', { session_code, event: 4, letter_id })
  await remove(id)
  expect(await list(mei)).toEqual([])
  expect((await phone(mei).call('letter/unread', {})).data).toBe(0)
  expect(await texts(bo)).toEqual(['一'])
  expect([(await history(mei, bo)).total, (await history(bo, mei)).total]).toEqual([0, 1])

  // Written while the row was being removed.
  await write(bo, mei, '二')
  await remove(id)
  expect(await list(mei)).toMatchObject([{ memo: '二', no_read_number: 1 }])

  await remove(id + 1_000_000)
  await write(bo, mei, '三')
  expect(await texts(mei)).toEqual(['三'])
  expect((await history(mei, bo)).data.map(({ memo }) => memo)).toEqual(['三'])
})

it('shows what a closed account has written, and lets its writer be blocked', async () => {
  const { session_code } = await write(bo, mei, '一')
  await write(bo, mei, '二')
  transact(world.db, (work) => closeAccount(work, bo!))
  expect((await list(mei))[0]).toMatchObject({ no_read_number: 2 })
  expect(await history(mei, bo)).toMatchObject({ total: 2, session_code })
  expect((await phone(mei).call('letter/unread', {})).data).toBe(0)
  const other = { session_code, obj_waste_id: bo!.waste_id }
  expect((await phone(mei).call('letter/joinblack', other)).code).toBe(1)
})

it('refuses letters from a blocked user until they are unblocked', async () => {
  const { session_code } = await write(bo, mei, '一')
  const other = { session_code, obj_waste_id: bo!.waste_id }
  await phone(mei).call('letter/joinblack', other)
  await write(bo, mei, '二')
  expect([await texts(mei), await texts(bo)]).toEqual([['一'], ['二']])
  const settings = await phone(mei).call('letter/chatuserset', { session_code })
  expect(settings.data).toMatchObject({ session_code, chat_black: [bo!.waste_id] })

  await phone(mei).call('letter/cancelblack', other)
  await write(bo, mei, '三')
  expect(await texts(mei)).toEqual(['三'])
})

it('settles nothing without a conversation of the user', async () => {
  const { session_code } = await write(bo, lin, '一')
  const known = await write(mei, bo, '二')
  const paths = ['letter/chatdisturb', 'letter/chattop', 'letter/emptychat'] as const
  for (const path of paths)
    for (const code of [0, session_code])
      expect((await phone(mei).call(path, { session_code: code })).code, `${path} ${code}`).toBe(0)
  for (const code of [0, session_code, known.session_code]) {
    const other = { session_code: code, obj_waste_id: lin!.waste_id }
    expect((await phone(mei).call('letter/joinblack', other)).code).toBe(0)
  }
  const { data } = await phone(mei).call('letter/chatuserset', { session_code: 0 })
  expect(data).toEqual({ session_code: 0, chat_disturb: [], chat_top: [], chat_black: [] })
})
