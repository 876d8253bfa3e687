import type { UserInfo } from '#contract/user'
import { useSession } from '@/common/session'
import { writeStored } from '@/kit/storage'
import { expect, it } from 'vitest'
import { effectScope, nextTick } from 'vue'
import { useSaved } from './recents'

it('keeps saved pictures for their user while others use the phone, and those of an earlier version', async () => {
  const { login, logout } = useSession()
  const found: string[][] = []
  for (const waste_id of [1, 2, 1]) {
    login({ waste_id, token: `${waste_id}` } as UserInfo)
    if (!found.length) writeStored('likeImage', ['my-cat.jpg'])
    const scope = effectScope()
    const saved = scope.run(useSaved)!
    found.push([...saved.pictures])
    saved.pictures.push(`${waste_id}.jpg`)
    await nextTick()
    scope.stop()
    logout()
  }
  expect(found).toEqual([['my-cat.jpg'], [], ['my-cat.jpg', '1.jpg']])
})
