/*
 * Drives `useSending` with a draft and a fake server that leaves each send pending until the test
 * calls `answer`. A test can therefore submit, type more while the text is on its way, answer, and
 * only then await the submit. With `waits` the draft stays filled until the answer; without it the
 * draft is emptied first and refilled on refusal.
 */
import { expect, test } from 'vitest'
import { reactive, ref, toRefs } from 'vue'
import { useSending, type Written } from './sending'

function compose(text: string, options: { waits?: boolean } = {}) {
  const draft = reactive({ show: true, text, picture: 'rose.webp' })
  const sent: Written[] = []
  // Does nothing until `send` runs, whose promise puts its own `resolve` here.
  let answer = (_taken: boolean) => {}
  const send = (written: Written) => {
    sent.push(written)
    return new Promise<boolean>((resolve) => (answer = resolve))
  }
  const refuses = (text: string) => text.includes('™')
  const { submit, sending } = useSending(toRefs(draft), () => ({ send, refuses, ...options }))
  // The wrapper looks up `answer` at the call. Returning the variable itself would hand out the
  // initial empty function, and `await done` would never end.
  return { draft, sent, submit, sending, answer: (taken: boolean) => answer(taken) }
}

test('a composer that closes at once brings a refused text back before what was typed since', async () => {
  const { draft, submit, answer } = compose('在吗')
  const done = submit()
  // `submit` runs synchronously up to its await of `send`, so the draft is already empty here,
  // before any answer.
  expect(draft).toEqual({ show: false, text: '', picture: '' })
  draft.text = ',周末呢'
  answer(false)
  await done
  expect(draft).toEqual({ show: true, text: '在吗,周末呢', picture: 'rose.webp' })
})

test('a composer that waits sends once and keeps what was typed since', async () => {
  const { draft, sent, submit, answer } = compose('在吗', { waits: true })
  const done = submit()
  // The first submit has set `sending`, so this one returns before it reaches `send`; `sent` below
  // holds one entry.
  void submit()
  draft.text += ',周末呢'
  answer(true)
  await done
  expect(sent).toEqual([{ text: '在吗', picture: 'rose.webp' }])
  // `takeOut` cuts the two sent characters off the front and keeps the rest. As text is left,
  // `show` stays true.
  expect(draft).toEqual({ show: true, text: ',周末呢', picture: '' })
})

test('a composer that waits keeps what was refused', async () => {
  const { draft, submit, sending, answer } = compose('在吗', { waits: true })
  const done = submit()
  answer(false)
  await done
  expect(draft).toEqual({ show: true, text: '在吗', picture: 'rose.webp' })
  expect(sending.value).toBe(false)
})

test('a failure brings the text back', async () => {
  // Without `waits` the text is taken out before the rejection. `taken` is then still false, so
  // the `finally` block puts it back while the error goes on to the caller.
  const draft = { show: ref(true), text: ref('在吗'), picture: ref('') }
  const send = () => Promise.reject(new Error('No server'))
  const { submit } = useSending(draft, () => ({ send, refuses: () => false }))
  await expect(submit()).rejects.toThrow('No server')
  expect(draft.text.value).toBe('在吗')
})

test('a text that can’t be sent stays', async () => {
  const { draft, sent, submit } = compose('Wenlo™')
  await submit()
  expect(sent).toEqual([])
  expect(draft.text).toBe('Wenlo™')
})
