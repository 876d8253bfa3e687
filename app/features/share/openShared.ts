import { type Linked, readAppLink } from '#contract/appLinks'
import { visit } from '@/common/navigation'
import { inYouthMode } from '@/common/youngGuard'
import { enterGroup } from '@/features/groups/enterGroup'
import { openProfile } from '@/features/people/openProfile'
import { openPost } from '@/features/works/openPost'
import { showToast } from '@/kit/messages'

const openers: Record<Linked, (number: number) => unknown> = {
  post: openPost,
  video: (vid) => visit('/pages/publish/videolist', { query: { vid } }),
  person: openProfile,
  group: enterGroup,
}

/** Opens what a link from outside leads to. */
export function openShared(link: string) {
  const shared = readAppLink(link)
  if (!shared) return
  // Nobody has looked whether it suits minors.
  if (inYouthMode.value) return showToast('青少年模式下不能打开此页面')
  return openers[shared.kind](shared.number)
}
