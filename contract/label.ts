import { z } from 'zod'
import { call, type PagedData } from './call'
import { paging, text, whole } from './fields'
import { moodColours } from './moodColours'

/** A tag that users show their mood with. */
export interface Mood {
  id: number
  title: string
  /** How many users and groups carry it. */
  use_number: number
}

const search = { ...paging, total: whole.optional(), keyword: text.default('') }

export const labelCalls = {
  /** The user's own tags, the latest first. */
  'label/mymoodlist': call<PagedData<Mood>>()(search),
  /** Everybody's tags, the most used first. */
  'label/moodlist': call<PagedData<Mood>>()(search),
  /** Tags for a group or a message on the map: the user's own first, then the usual topics. The sheet shows one page. */
  'map/labellist': call<PagedData<Mood>>()({ ...paging, pagesize: paging.pagesize.default(40) }),
  'label/addmood': call<null>()({ keyword: text }),
  'label/mymooddel': call<null>()({ mood_id: whole }),
  /** Puts a tag on the user's profile. */
  'label/usemood': call<null>()({ mood_id: whole, color: z.enum(moodColours) }),
}
