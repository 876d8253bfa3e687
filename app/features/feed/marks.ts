import { Mark } from '#contract/marks'
import { $http, direct } from '@/common/http'
import { refreshUser } from '@/common/refreshUser'
import { useSession } from '@/common/session'
import { showToast } from '@/kit/messages'

const { userInfo, changeInfo } = useSession()

/** What users mark: where the own record lists the marks, what counts them, and how they are asked for. */
const kinds = {
  likePost: { own: 'thumbs', counter: 'like_number', ask: $http, type: 0, event: 0 },
  likeMapMessage: { own: 'thumbsmap', counter: 'thumb_number', ask: direct, type: 4, event: 0 },
  likeVideo: { own: 'thumbsvideo', counter: 'like_number', ask: direct, type: 5, event: 5 },
  collectVideo: { own: 'collectionvideo', counter: 'collection_number', ask: direct, type: 5, event: 11 },
} as const
type Kind = keyof typeof kinds

/** A record on the screen, which must be reactive. */
interface Counted {
  id: number
  like_number?: number
  collection_number?: number
  thumb_number?: number
}

export const isMarked = (kind: Kind, id: number) => userInfo.value[kinds[kind].own].includes(id)

/** Marks a record, or takes the mark back, and counts that. Resolves with what the server says to it. */
export async function toggleMark(kind: Kind, record: Counted) {
  const { own, counter, ask, type, event } = kinds[kind]
  const { id } = record
  const classify = Mark[kind]
  const marked = isMarked(kind, id)
  const { code, msg } = await (marked
    ? ask('favorite/cancelcare', 'post', { classify, event, target_id: id })
    : ask('favorite/create', 'post', { classify, type, event, article_id: id }))
  if (code !== 1) return { code, msg }
  record[counter]! += marked ? -1 : 1
  const others = userInfo.value[own].filter((other) => other !== id)
  changeInfo({ [own]: marked ? others : [...others, id] })
  return { code, msg }
}

/** Likes a post, or takes the like back. */
export async function toggleLike(article: Counted & { like_number: number }) {
  const liked = isMarked('likePost', article.id)
  const { code, msg } = await toggleMark('likePost', article)
  const refused = code !== 1
  if (refused && !liked) showToast(msg)
  // A like also earns stars; and after a refusal the heart shows what the server knows.
  await refreshUser()
  // The answer to the first try got lost, so the like is there but not counted here.
  if (refused && !liked && isMarked('likePost', article.id)) article.like_number++
}
