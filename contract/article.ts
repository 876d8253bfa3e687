import { z } from 'zod'
import { call } from './call'
import { text, whole } from './fields'
import type { PublicProfile } from './user'

/** A picture, video or sound of a post. */
export interface Media {
  type: 'img' | 'video' | 'audio'
  /** The full address of the file. */
  value: string
  /** The cover's full address; empty for a picture and for sound without one. */
  toppic: string
  /** The cover that the server made of a video. */
  original: string
  /** "00:00:12"; empty for a picture. */
  seconds: string
  /** Sound: true while it is silent. */
  audioPlay?: boolean
}

export interface Topic {
  id: number
  title: string
}

export interface Author extends PublicProfile {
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

export const articleCalls = {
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
