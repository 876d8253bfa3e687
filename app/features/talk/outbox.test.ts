/*
 * Runs the outbox against a pretended server whose mood each test sets through `server`. What it
 * accepts is noted in `stored`, while waiting letters go through the real storage, so opening a
 * second outbox stands for opening the page again.
 */
import type { ChatLetter } from '#contract/letter'
import type { UserInfo } from '#contract/user'
import { useSession } from '@/common/session'
import { toast } from '@/kit/messages'
import { NoAnswer } from '@/kit/request'
import { beforeEach, expect, it } from 'vitest'
import { useOutbox } from './outbox'
import { bodyOf, type LetterBody } from './writing'

const stored: string[] = []
let server: 'works' | 'is away' | 'refuses'

async function store({ memo }: LetterBody) {
  // Thrown, not returned: the outbox keeps a letter after a throw, but drops it after an answer
  // with code 0.
  if (server === 'is away') throw new NoAnswer()
  if (server === 'refuses') return { code: 0 as const, msg: '余额不足', data: null }
  stored.push(memo)
  return { code: 1 as const, msg: '', data: { memo } as ChatLetter }
}

const signIn = (waste_id: number) => useSession().login({ waste_id } as UserInfo)
const open = () => useOutbox('7', store, () => {})
const texts = ({ unsent }: ReturnType<typeof open>) => unsent.value.map(({ letter }) => letter.memo)

beforeEach(() => {
  localStorage.clear()
  stored.length = 0
  server = 'works'
  signIn(1)
})

it('keeps letters that find no server, also for a page opened later, and sends them in their order', async () => {
  server = 'is away'
  const outbox = open()
  await Promise.all(['一', '二'].map((text) => outbox.send(bodyOf({ text }))))
  expect(outbox.unsent.value.map(({ failed }) => failed)).toEqual([true, true])

  signIn(2)
  // Letters are kept by writer and conversation, so user 2 finds none of user 1's.
  expect(texts(open())).toEqual([])
  signIn(1)
  const later = open()
  expect(texts(later)).toEqual(['一', '二'])
  server = 'works'
  // The first call clears the failed marks at once, so the second finds nothing to send and no
  // letter is stored twice.
  await Promise.all([later.sendAgain(), later.sendAgain()])
  expect(stored).toEqual(['一', '二'])
  expect(texts(later)).toEqual([])
  expect(texts(open())).toEqual([])
})

it('gives back what the server refuses', async () => {
  server = 'refuses'
  const outbox = open()
  // False stands for a refusal alone; a letter that finds no server resolves true.
  expect(await outbox.send(bodyOf({ text: '一' }))).toBe(false)
  expect(toast.value?.text).toBe('余额不足')
  expect(texts(outbox)).toEqual([])
})
