import { z } from 'zod'
import { call, type PagedData } from './call'
import { paging, text, whole } from './fields'

/** An id, or the text of a scanned share code. */
const target = z
  .union([text, z.number()])
  .transform((given) => String(given).trim())
  .pipe(text)
  .default('')

const mark = {
  /** One of `Mark`. */
  classify: whole,
  /** Where it was marked from. */
  type: whole.optional(),
  event: whole.optional(),
  target_id: target,
  article_id: target,
}

interface FollowedUser {
  /** The followed user's number. */
  target_id: number
  nickname: string
  avatar: string
}

export const favoriteCalls = {
  'favorite/create': call<null>()(mark),
  'favorite/cancelcare': call<null>()(mark),
  /** The users one follows, the latest first. The drawer beside the chats asks for no page and shows one. */
  'favorite/mecare': call<PagedData<FollowedUser>>()({
    classify: whole,
    ...paging,
    pagesize: paging.pagesize.default(100),
  }),
}
