import { Mark } from '#contract/marks'
import type { Video } from '#contract/video'
import { direct } from '@/common/http'
import { refreshUser } from '@/common/refreshUser'
import { useSession } from '@/common/session'
import { showToast } from '@/kit/messages'

const { userInfo, changeInfo } = useSession()

/** How users mark videos: where the own record lists them, and what counts them. */
const kinds = {
  like: { classify: Mark.likeVideo, event: 5, own: 'thumbsvideo', counter: 'like_number' },
  collect: { classify: Mark.collectVideo, event: 11, own: 'collectionvideo', counter: 'collection_number' },
} as const
type Kind = keyof typeof kinds

export const isMarked = (kind: Kind, id: number) => userInfo.value[kinds[kind].own].includes(id)

/** Marks a video, or takes the mark back. */
export async function toggleMark(kind: Kind, video: Video) {
  const { classify, event, own, counter } = kinds[kind]
  const { id } = video
  const marked = isMarked(kind, id)
  const { code, msg } = await (marked
    ? direct('favorite/cancelcare', 'post', { classify, event, target_id: id })
    : direct('favorite/create', 'post', { classify, type: 5, event, article_id: id }))
  if (code === 1) {
    video[counter] += marked ? -1 : 1
    const others = userInfo.value[own].filter((other) => other !== id)
    changeInfo({ [own]: marked ? others : [...others, id] })
  } else showToast(msg)
  // After a refusal the sign shows what the server knows.
  void refreshUser()
}
