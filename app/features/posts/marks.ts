import { Mark } from '#contract/marks'
import { $http, direct, noPlatform } from '@/common/http'
import { refreshUser } from '@/common/refreshUser'
import { useSession } from '@/common/session'
import { showToast } from '@/kit/messages'

const { userInfo, changeInfo } = useSession()

const collection = { ...noPlatform, type: 5, event: 11 }

/** What users mark: where the own record lists the marks, what counts them, and what sets a mark and takes it back. */
const kinds = {
  likePost: {
    own: 'thumbs',
    counter: 'like_number',
    ask: $http,
    create: (article_id: number) => ({ type: 0, article_id }),
    cancel: (target_id: number) => ({ event: 0, target_id }),
  },
  likeMapMessage: {
    own: 'thumbsmap',
    counter: 'thumb_number',
    ask: direct,
    create: (article_id: number) => ({ type: 4, article_id }),
    cancel: (id: number) => ({ type: 4, event: 0, article_id: id, target_id: id }),
  },
  likeVideo: {
    own: 'thumbsvideo',
    counter: 'like_number',
    ask: direct,
    create: (article_id: number) => ({ type: 5, article_id }),
    cancel: (target_id: number) => ({ event: 5, target_id }),
  },
  collectVideo: {
    own: 'collectionvideo',
    counter: 'collection_number',
    ask: direct,
    create: (article_id: number) => ({ ...collection, article_id, target_id: '' }),
    cancel: (target_id: number) => ({ ...collection, article_id: '', target_id }),
  },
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
  const { own, counter, ask, create, cancel } = kinds[kind]
  const { id } = record
  const classify = Mark[kind]
  const marked = isMarked(kind, id)
  const { code, msg } = await (marked
    ? ask('favorite/cancelcare', 'post', { classify, ...cancel(id) })
    : ask('favorite/create', 'post', { classify, ...create(id) }))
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
