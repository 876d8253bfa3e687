import { call, type PagedData } from './call'
import { paging, prose, text, wasteId, whole } from './fields'

/** What notices tell of: the values of their `classify` that the server uses so far. */
export const NoticeKind = {
  like: 0,
  follow: 1,
  comment: 2,
  referral: 5,
  boughtService: 6,
  soldService: 7,
  gift: 10,
  songs: 11,
  mentorApplication: 13,
  roomOrder: 100,
  taskProof: 200,
  taskRefused: 201,
  taskDone: 202,
  taskSettled: 203,
  system: 1000,
} as const

interface Notice {
  id: number
  classify: number
  memo: string
  /** 0 while unread. */
  click_num: number
  createtime: number
}

interface OwnComment {
  id: number
  /** 1: on a map message, otherwise on a post. */
  use_type: number
  /** What was commented on. */
  article_id: number
  createtime: number
}

interface OwnLike {
  /** 0 post, 3 comment, 6 map message, 7 comment on a map message. */
  classify: number
  article_id: number
  createtime: number
}

export const noticeCalls = {
  /** How many notices are unread. */
  'notice/notifynumber': call<number>()({}),
  'notice/mynotice': call<PagedData<Notice>>()(paging),
  /** Marks a notice read. */
  'notice/clicknum': call<null>()({ notice_id: whole }),
  /** The comments that the user has written. */
  'notice/mycomment': call<PagedData<OwnComment>>()(paging),
  /** What the user has liked. */
  'notice/myfavorite': call<PagedData<OwnLike>>()(paging),
  /**
   * Announces to somebody what the caller has just done. The server looks up what that was and says it in its
   * own words, whatever `text` says.
   */
  'notice/noticepush': call<null>()({ code: text, text: prose.default(''), chat_obj_waste_id: wasteId }),
}
