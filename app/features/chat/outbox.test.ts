import type { ChatLetter } from '#contract/letter'
import type { UserInfo } from '#contract/user'
import { beforeEach, expect, it, vi } from 'vitest'
import type { Unsent } from './outbox'

const taken: string[] = []
let server: 'works' | 'is away' | 'refuses' | 'knows nobody' | 'fails at 一'

vi.mock('@/common/http', () => ({
  async direct(_path: string, _method: string, { memo }: { memo: string }) {
    if (server === 'knows nobody') throw new (await import('@/common/failures')).ServerFailure(401, null)
    if (server === 'is away') throw new (await import('@/kit/request')).NoAnswer()
    if (server === 'refuses') return { code: 0, msg: '余额不足', data: null }
    if (server === `fails at ${memo}`) throw new (await import('@/common/failures')).ServerFailure(500, null)
    taken.push(memo)
    return { code: 1, msg: '', data: { memo } }
  },
}))

/** Starts the app, which finds what it has stored before. */
async function start(waste_id = 1) {
  vi.resetModules()
  const { useSession } = await import('@/common/session')
  useSession().login({ waste_id } as UserInfo)
  const { send, ...outbox } = await import('./outbox')
  const write = (memo: string, talk = '7') => {
    const letter = { initiate_user_id: waste_id, memo, draft_id: memo } as ChatLetter
    const record = { obj_id: 7, obj_avatar: '', obj_nickname: '', session_code: 0, code: 'chat' } as const
    const body = { obj_waste_id: 7, session_code: 0, memo }
    return send({ talk, record, letter, path: 'letter/chatadd', body })
  }
  const texts = () => outbox.unsent.value.map(({ letter }) => letter.memo)
  return { ...outbox, send, write, texts }
}

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  taken.length = 0
  server = 'works'
})

it('keeps what finds no server and sends it in its order, also after a restart and without its chat', async () => {
  server = 'is away'
  const first = await start()
  await Promise.all([first.write('一'), first.write('二')])
  expect(first.unsent.value).toMatchObject([{ waits: 'network' }, { waits: 'network' }])

  const ofAnother = await start(2)
  ofAnother.keepSending()
  expect(ofAnother.texts()).toEqual([])

  const later = await start()
  later.keepSending()
  expect(later.texts()).toEqual(['一', '二'])
  await vi.advanceTimersByTimeAsync(3000)
  server = 'works'
  await later.write('三')
  expect(taken).toEqual(['一', '二', '三'])
  expect((await start()).texts()).toEqual([])
})

it('forgets the letters of whoever closes the account, and no others', async () => {
  server = 'is away'
  await (await start(1)).write('一')
  const { write, discardAll } = await start(2)
  await write('二')
  discardAll(2)
  expect((await start(2)).texts()).toEqual([])
  expect((await start(1)).texts()).toEqual(['一'])
})

it('keeps what the server refuses, with the reason, until its writer settles it', async () => {
  server = 'is away'
  const { write, keepSending, sendAgain, discard, unsent, texts } = await start()
  await write('一')
  await write('二')
  server = 'refuses'
  keepSending()
  await vi.advanceTimersByTimeAsync(0)
  expect(unsent.value).toMatchObject([{ refusal: '余额不足' }, { refusal: '余额不足' }])

  server = 'works'
  await vi.advanceTimersByTimeAsync(3000)
  expect(texts()).toEqual(['一', '二'])
  const [first, second] = unsent.value
  discard(first!)
  sendAgain(second!)
  await vi.advanceTimersByTimeAsync(0)
  expect([taken, texts()]).toEqual([['二'], []])
})

it('keeps nothing of a call that the server refuses, whose writer hears why', async () => {
  server = 'refuses'
  const { send, texts } = await start()
  const letter = { initiate_user_id: 1, draft_id: '一', voice_chat_msg: '{"voice_chat_id":3}' } as ChatLetter
  const call = { talk: '7', letter, path: 'letter/chatadd', body: {} } as Unsent
  expect([await send(call), texts()]).toMatchObject([{ refusal: '余额不足' }, []])
})

it('holds back only the conversation at whose letter the server fails', async () => {
  server = 'fails at 一'
  const { write, keepSending, texts } = await start()
  await Promise.all([write('一'), write('二'), write('三', '8')])
  keepSending()
  await vi.advanceTimersByTimeAsync(3000)
  expect([taken, texts()]).toEqual([['三'], ['一', '二']])

  server = 'works'
  await vi.advanceTimersByTimeAsync(3000)
  expect(taken).toEqual(['三', '一', '二'])
})

it('sends a letter that an earlier version of the app has kept, which named no call', async () => {
  const record = { obj_id: 7, session_code: 3 }
  const kept = { talk: '7', record, body: { memo: '一' }, letter: { initiate_user_id: 1, memo: '一' } }
  const { writeStored } = await import('@/kit/storage')
  writeStored('outbox', [kept as unknown as Unsent])
  const { keepSending, unsent } = await start()
  expect(unsent.value[0]).toMatchObject({
    path: 'letter/chatadd',
    body: { obj_waste_id: 7, session_code: 3 },
  })
  keepSending()
  await vi.advanceTimersByTimeAsync(0)
  expect(taken).toEqual(['一'])
})

it('tells a lapsed session from a lost network', async () => {
  server = 'is away'
  const { write, keepSending, unsent } = await start()
  await write('一')
  server = 'knows nobody'
  keepSending()
  await vi.advanceTimersByTimeAsync(3000)
  expect(unsent.value).toMatchObject([{ waits: 'session' }])
})

it('outlives a session that lapses, and whoever signs in then', async () => {
  server = 'is away'
  const { write } = await start()
  await write('一')
  const { clearStored } = await import('@/kit/storage')
  clearStored()
  expect((await start(2)).texts()).toEqual([])
  expect((await start()).texts()).toEqual(['一'])
})

it('is one for all windows of a phone', async () => {
  server = 'is away'
  const [one, other] = [await start(), await start()]
  await one.write('一')
  await other.write('二')
  const third = await start()
  expect(third.texts()).toEqual(['一', '二'])

  one.discard(one.unsent.value[0]!)
  server = 'works'
  third.keepSending()
  await vi.advanceTimersByTimeAsync(0)
  expect([taken, third.texts(), (await start()).texts()]).toEqual([['二'], [], []])
})
