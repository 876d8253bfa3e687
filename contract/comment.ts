import { z } from 'zod'
import type { Article } from './posts'
import { call } from './call'
import { listOf, prose, purchaseId, text, whole } from './fields'
import type { JsonText } from './jsonText'
import { block, type LetterBlock, LONGEST } from './letter'
import type { MapMessage } from './mapTalk'
import { nodesToText } from './textNodes'
import type { PublicProfile } from './user'
import type { Video } from './video'

/** What is commented on: the values of `use_type`. */
export const Commented = { post: 0, map: 1, video: 3 } as const

export interface Reply {
  id: number
  /** The author. */
  waste_id: number
  user: PublicProfile
  /** 1: shown. 0: can't be found any more. */
  state: number
  /** The typed text. */
  describe: JsonText<LetterBlock[]>
  /** The full address of a picture, if there is one. */
  images: string
  createtime: number
  /** Who likes it, by their numbers. */
  like: JsonText<number[]>
}

export interface Comment extends Reply {
  childs: Reply[]
}

/** What stands beside the comments. */
interface Surroundings<Target = Article | Video | MapMessage> {
  /** What is commented on. */
  article: Target
  /** How many comments and replies there are. */
  all: number
}

const use_type = whole.default(Commented.post)

export const commentCalls = {
  'comment/clist': call<Comment[], Surroundings>()({ article_id: whole, use_type }),
  /** The same for a message on the map. */
  'comment/maplist': call<Comment[], Surroundings<MapMessage>>()({
    article_id: whole,
    use_type: whole.pipe(z.literal(Commented.map)).default(Commented.map),
  }),
  /** Answers the new comment's id. */
  'comment/add': call<number>()({
    purchase_id: purchaseId,
    use_type,
    article_id: whole,
    /** The comment that it replies to; 0 for a comment on the thing itself. */
    pid: whole.default(0),
    gift_id: whole.default(0),
    images: text.max(1000).default(''),
    describe: listOf(block, 1).transform(nodesToText).pipe(prose.max(LONGEST)),
  }),
  'comment/thumbs': call<null>()({ comment_id: whole, type: text.regex(/^(add|del)$/) }),
  /** Deletes an own comment, and the replies to it. */
  'comment/del': call<null>()({ id: whole }),
}
