import type { UserInfo } from '#contract/user'
import { clearStored, draftKey } from '@/kit/storage'
import { beforeEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick, reactive, ref } from 'vue'
import { keepDraft } from './drafts'
import { useSession } from './session'

const { login, logout, lapse } = useSession()
const signIn = (waste_id: number) => login({ waste_id, token: `${waste_id}` } as UserInfo)

beforeEach(() => {
  localStorage.clear()
  signIn(1)
})

/** A form as a page opens it, filled in, and left by the back key. */
async function fillIn(change: object = {}, name = 'post', fresh: object = {}) {
  const form = reactive({ title: '', pictures: [] as string[], day: 1, ...fresh })
  const scope = effectScope()
  const forget = scope.run(() => keepDraft(name, form))!
  const found = { ...form }
  Object.assign(form, change)
  await nextTick()
  scope.stop()
  return { found, forget }
}

const empty = { title: '', pictures: [], day: 1 }

it('brings back what the user has changed, until it is sent', async () => {
  await fillIn({ title: '周末', pictures: ['my-cat.jpg'] })
  expect((await fillIn({}, 'post', { day: 2 })).found).toEqual({
    title: '周末',
    pictures: ['my-cat.jpg'],
    day: 2,
  })
  expect((await fillIn({}, 'another')).found).toEqual(empty)

  const { forget } = await fillIn({ title: '周末去哪里' })
  forget()
  expect((await fillIn()).found).toEqual(empty)

  await fillIn({ title: '周末' })
  await fillIn({ title: '' })
  expect(localStorage.getItem(draftKey(1, 'post'))).toBeNull()
})

it('shows the same draft wherever it is open, until it is sent from one of them', async () => {
  const open = () => {
    const form = reactive({ title: '', video: undefined as string | undefined })
    return { form, forget: keepDraft('post', form) }
  }
  const [first, second] = [open(), open()]
  Object.assign(first.form, { title: '周末', video: 'sail.mp4' })
  await nextTick()
  expect(second.form).toEqual({ title: '周末', video: 'sail.mp4' })
  second.form.title = '周末去哪里'
  await nextTick()
  expect(first.form).toEqual({ title: '周末去哪里', video: 'sail.mp4' })

  // Another window has sent it.
  localStorage.removeItem(draftKey(1, 'post'))
  dispatchEvent(new StorageEvent('storage', { key: draftKey(1, 'post') }))
  expect([first.form.title, second.form.title]).toEqual(['', ''])

  second.form.title = '下周'
  await nextTick()
  first.forget()
  await nextTick()
  expect(second.form).toEqual({ title: '', video: undefined })
  expect(localStorage.getItem(draftKey(1, 'post'))).toBeNull()
})

it('keeps the drafts of each user, also when they sign out or their session lapses', async () => {
  const titleOf = async (waste_id: number) => {
    signIn(waste_id)
    return (await fillIn()).found.title
  }
  await fillIn({ title: '一' })
  lapse()
  clearStored()
  expect(await titleOf(2)).toBe('')
  await fillIn({ title: '二' })
  logout()
  expect(await titleOf(1)).toBe('一')
  expect(await titleOf(2)).toBe('二')
})

it('gives a form that is there for many things the draft of the one that it shows', async () => {
  const shown = ref('')
  const form = reactive({ text: '' })
  keepDraft(shown, form)
  const found: string[] = []
  for (const name of ['a', 'b', 'a', 'b']) {
    form.text = ''
    shown.value = name
    found.push(form.text)
    form.text ||= `to ${name}`
    await nextTick()
  }
  expect(found).toEqual(['', '', 'to a', 'to b'])
})

it.each([
  ['{"title":5,"pictures":{"0":"a"},"day":null,"gone":1}', empty],
  ['{"title":"周末","pictures":"a.jpg"}', { ...empty, title: '周末' }],
  ['null', empty],
  ['{"title', empty],
])('takes of a draft like %s what still fits', async (kept, expected) => {
  localStorage.setItem(draftKey(1, 'post'), kept)
  expect((await fillIn()).found).toEqual(expected)
})

it('leaves a form alone when the storage is full', async () => {
  const setItem = vi.fn(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  vi.stubGlobal('localStorage', { getItem: () => null, setItem })
  await fillIn({ title: '周末' })
  vi.unstubAllGlobals()
  expect(setItem).toHaveBeenCalled()
  expect(warn).toHaveBeenCalled()
  warn.mockRestore()
})
