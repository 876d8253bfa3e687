import type { ChatLetter } from '#contract/letter'
import { OrderState } from '#contract/orderStates'
import { expect, it } from 'vitest'
import { useLetters } from './letters'

/** A conversation on a server, and the phone that loads it. */
function conversation(length: number) {
  const stored: ChatLetter[] = []
  const write = () => stored.push({ id: stored.length + 1 } as ChatLetter)
  for (let i = 0; i < length; i++) write()

  const asked: number[] = []
  let fails = false
  const fail = () => (fails = true)
  const phone = useLetters((page, pagesize) => {
    asked.push(page)
    if (fails) {
      fails = false
      return Promise.reject(new Error('No answer'))
    }
    const data = stored.toReversed().slice((page - 1) * pagesize, page * pagesize)
    const last_page = Math.max(1, Math.ceil(stored.length / pagesize))
    return Promise.resolve({ data, total: stored.length, per_page: pagesize, current_page: page, last_page })
  })
  const arrive = () => phone.hear(stored[write() - 1]!)
  const change = (id: number, changed: Partial<ChatLetter>) =>
    (stored[id - 1] = { ...stored[id - 1]!, ...changed })
  const ids = () => phone.letters.value.map(({ id }) => id)
  return { ...phone, write, arrive, change, ids, asked, fail }
}

const upTo = (last: number, first = 1) => Array.from({ length: last - first + 1 }, (_, i) => first + i)

it('pages back to the first letter while new ones arrive, each once', async () => {
  const { catchUp, older, arrive, ids, hasOlder, asked } = conversation(23)
  await catchUp()
  expect(ids()).toEqual(upTo(23, 14))
  for (let i = 0; i < 12; i++) arrive()
  await older()
  expect(ids().at(-1)).toBe(35)
  while (hasOlder.value) await older()
  expect(ids()).toEqual(upTo(35))

  asked.length = 0
  await older()
  expect(asked).toEqual([])
})

it('shows what has become of letters that are here, and leaves no gap for others', async () => {
  const { catchUp, hear, letters, ids } = conversation(30)
  await catchUp()
  for (const id of [5, 25]) hear({ id, state: 1 } as ChatLetter)
  expect(ids()).toEqual(upTo(30, 21))
  expect(letters.value.find(({ id }) => id === 25)!.state).toBe(1)
})

it('shows what has become of an older order while its page was closed', async () => {
  const { catchUp, older, change, letters, ids } = conversation(40)
  const order = (state: number) => ({ mentor_order: JSON.stringify({ state }) })
  change(12, order(OrderState.completed))
  await catchUp()
  while (ids()[0]! > 12) await older()
  change(12, order(OrderState.rated))
  await catchUp()
  expect(letters.value.find(({ id }) => id === 12)).toMatchObject(order(OrderState.rated))
  expect(ids()).toEqual(upTo(40, 11))
})

it('believes the socket rather than a load that answers later', async () => {
  const { catchUp, hear, letters } = conversation(5)
  const loading = catchUp()
  // By now the load has been asked, and knows nothing of this.
  await Promise.resolve()
  hear({ id: 3, state: 1 } as ChatLetter)
  await loading
  expect(letters.value.find(({ id }) => id === 3)!.state).toBe(1)
})

it('loads one older page for two pulls at once', async () => {
  const { catchUp, older, ids } = conversation(40)
  await catchUp()
  await Promise.all([older(), older()])
  expect(ids()).toEqual(upTo(40, 21))
})

it.each([3, 10, 130])('finds the %i letters that it has missed', async (missed) => {
  const { catchUp, older, write, ids, hasOlder } = conversation(30)
  await catchUp()
  for (let i = 0; i < missed; i++) write()
  await catchUp()
  expect(ids()).toEqual(upTo(30 + missed, Math.min(21, ids()[0]!)))
  while (hasOlder.value) await older()
  expect(ids()).toEqual(upTo(30 + missed))
})

it('closes the gap that an own letter hides, however often that has failed', async () => {
  const { catchUp, write, arrive, add, ids, fail } = conversation(12)
  await catchUp()
  write()
  add({ id: write() } as ChatLetter)
  fail()
  await expect(catchUp()).rejects.toThrow()
  arrive()
  await catchUp()
  expect(ids()).toEqual(upTo(15, ids()[0]!))
})

it('starts over', async () => {
  const { catchUp, older, reload, ids } = conversation(30)
  await catchUp()
  const late = older()
  await reload()
  await late
  expect(ids()).toEqual(upTo(30, 21))
})

it('waits for no letters that the server refuses', async () => {
  const { reload, begun, refused } = useLetters(() => Promise.resolve(undefined))
  await reload()
  expect([begun.value, refused.value]).toEqual([false, true])
})
