import { z } from 'zod'
import { call, type PagedData } from './call'
import { degrees, flag, joinedIds, listOf, paging, purchaseId, text, whole } from './fields'
import type { PublicProfile } from './user'

const media = z.object({
  type: z.enum(['img', 'video', 'audio']),
  /** The full address of the file. */
  value: text.min(1),
  /** The cover's full address; empty for a picture and for sound without one. */
  toppic: text,
  /** The cover that the server made of a video. */
  original: text,
  /** "00:00:12"; empty for a picture. */
  seconds: text.regex(/^(\d\d:\d\d:\d\d)?$/).default(''),
  /** Sound: true while it is silent. */
  audioPlay: z.boolean().optional(),
})
/** A picture, video or sound of a post. */
export type Media = z.output<typeof media>

export interface Topic {
  id: number
  title: string
}

/** A topic where posts are written. */
export interface TopicRow extends Topic {
  /** How often it was looked at. */
  click_number: number
}

interface Author extends PublicProfile {
  /** Followed users, as far as the viewer is concerned: the viewer's own number, or nothing. */
  cares: number[]
}

/** A post. */
export interface Article {
  id: number
  /** The author. */
  waste_id: number
  user: Author
  /** Unix seconds. */
  createtime: number
  /** Escaped HTML. */
  describe: string
  /** JSON text of the list of `Media`. */
  pic: string
  /** Ids of the topics, joined by commas. */
  say_ids: string
  cates: Topic[]
  /** Who may see it: one of `Visibility`. */
  is_all: number
  /** Who may comment: 0 nobody, 1 everybody, 2 followers, 3 followed users. */
  is_talk: number
  like_number: number
  gift_number: number
  share_number: number
  /** Comments, and who wrote the latest. */
  talks: number
  newtalks: { user: { avatar: string } }[]
  city: string
  /** 1: published. */
  state: number
}

/** How many pictures, videos and sounds a post has at most. */
export const MOST_MEDIA = 9
/** In UTF-16 units, as its reader sees it. */
export const LONGEST_POST = 2000

const place = text.max(200)

/** What the square lists: the values of `main_type`, and of `type` in the first one. */
export const Square = { newest: 0, followed: 1 } as const
export const SquareTab = { all: 0, topics: 1, city: 2, videos: 3 } as const

export const postCalls = {
  /** The feed, newest first. While more posts follow, `total` is one more than what came so far. */
  'article/square': call<PagedData<Article>>()({
    ...paging,
    pagesize_total: whole.optional(),
    main_type: whole.default(Square.newest),
    type: whole.default(SquareTab.all),
    latitude: degrees.optional(),
    longitude: degrees.optional(),
    cityname: text.default(''),
  }),
  /** The posts that an operator has found fit for minors, newest first. */
  'article/youngsquare': call<PagedData<Article>>()({ ...paging, total: whole.optional() }),
  /** The topics that the user follows, then those that are looked at most. */
  'article/gettopic': call<{ data: Topic[] }>()(paging),
  'article/topic': call<Topic & { describe: string }>()({ id: whole }),
  /** The posts of a topic, as the feed has them. */
  'article/topiclist': call<PagedData<Article>>()({ ...paging, total: whole.optional(), id: whole }),
  /** Follows topics. */
  'article/carecates': call<null>()({ cates: listOf(z.object({ id: whole })), landing_page: text }),

  /** Topics to choose from: the user's own, those that begin with `title`, or the most viewed. */
  'article/catelist': call<{ data: TopicRow[] }>()({
    title: text.default(''),
    recommend: flag.optional(),
    code: z.literal('self').optional(),
  }),
  'article/createcate': call<null>()({ title: text, recommend: flag.optional() }),
  /** The ids of topics in the order of their titles, joined by commas. New ones are created. */
  'article/sayids': call<string>()({
    talks: listOf(text),
    title: text.optional(),
    recommend: flag.optional(),
  }),
  /** Publishes a post. */
  'article/createsay': call<null>()({
    purchase_id: purchaseId,
    say_ids: joinedIds,
    /** Escaped HTML: each character of the text may take up many. */
    describe: z.string().max(LONGEST_POST * 50),
    /** Who may see it, and who may comment, see `Article`. */
    is_all: whole.pipe(z.literal([1, 2, 3, 4, 5, 7])),
    is_talk: whole.pipe(z.literal([0, 1, 2, 3])),
    is_share: flag,
    is_download: flag,
    is_copyright: flag,
    // Phones tell how a post begins, but the server knows.
    like_number: whole.optional(),
    gift_number: whole.optional(),
    state: whole.optional(),
    pic: listOf(media, MOST_MEDIA),
    city: place,
    citycode: place,
    address: place,
    longitude: degrees,
    latitude: degrees,
  }),

  /** Deletes an own post. */
  'article/delarticle': call<null>()({ article_id: whole }),
  /** Tells that a record was shared in WeChat. `aid`: the post, if it was one. */
  'article/wechatshare': call<null>()({
    aid: z.union([whole, z.literal('')]),
    classify: whole,
    type: whole,
    landing_page: text,
  }),
}
