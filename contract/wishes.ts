import { z } from 'zod'
import { call, type PagedData } from './call'
import { flag, listOf, paging, prose, purchaseId, text, whole } from './fields'
import type { JsonText } from './jsonText'
import { block, type LetterBlock } from './letter'
import { voiceClip, type VoiceClip } from './upload'
import type { PublicProfile } from './user'

/** The room in which people watch the wishes together. */
export const WISH_ROOM = 33_189

/** Seconds that a spoken wish may take. */
export const LONGEST_WISH = 30

export interface Wish {
  id: number
  /** The author. */
  waste_id: number
  user: Pick<PublicProfile, 'waste_id' | 'avatar' | 'nickname' | 'personal_center_bj'>
  /** 1: it is spoken. */
  use_voice: number
  /** The typed text; empty for a spoken wish. */
  describe: JsonText<LetterBlock[]>
  /** The sound of a spoken wish. */
  pic: JsonText<VoiceClip>
  createtime: number
}

/** A wish is sent as a comment of its own type. */
export const wishForm = {
  room_num: whole.pipe(z.literal(WISH_ROOM)),
  type: whole.pipe(z.literal(1)),
  use_voice: flag,
  text: prose.max(180).default(''),
  images: text.max(1000).default(''),
  describe: listOf(block, 1).optional(),
  /** Empty for a typed wish. */
  pic: z.union([voiceClip, z.literal('')]).default(''),
  purchase_id: purchaseId,
}

export const wishCalls = {
  /** The newest wishes. Pages count from 0 here. */
  'soundroom/wishlist': call<PagedData<Wish>>()({
    pagesize: paging.pagesize.default(50),
    page: whole.pipe(z.int().min(0)).default(0),
    total: whole.optional(),
  }),
  /** Deletes an own wish. */
  'soundroom/delwish': call<null>()({ wish_id: whole }),
}
