import type { UserInfo } from '#contract/user'
import { useSession } from '@/common/session'
import { expect, it } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { useDraft } from './draft'

it('hands over a text only where and when it was typed', async () => {
  useSession().login({ waste_id: 1, token: 'a' } as UserInfo)
  const open = () => {
    const scope = effectScope()
    return { ...scope.run(() => useDraft('crowd 1', () => Promise.reject(new Error('sent'))))!, scope }
  }
  const [here, otherWindow] = [open(), open()]
  here.draft.text = '我想退群'
  await nextTick()
  here.scope.stop()
  const later = open()
  for (const { draft, takeBegun } of [here, otherWindow, later]) {
    expect(takeBegun()).toBeUndefined()
    expect(draft.text).toBe('我想退群')
  }

  later.draft.text = '我的猫'
  expect(later.takeBegun()).toEqual({ text: '我的猫', replaces: [] })
  expect(later.draft.text).toBe('')
})
