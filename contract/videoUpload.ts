import { call } from './call'
import { joinedIds, paging, prose, purchaseId, text, whole } from './fields'

// In UTF-16 units.
export const LONGEST_VIDEO_TITLE = 15
export const LONGEST_VIDEO_DESCRIBE = 90

/** A keyword or a series that a video can be given. */
export interface VideoLabel {
  id: number
  name: string
}

/** A video of a series, the latest first. */
export interface SeriesVideo {
  id: number
  title: string
  /** Its place in the series, from 1. */
  sort_num: number
}

const wanted = { keyword: text.default(''), ...paging }

export const videoUploadCalls = {
  'video/getcate': call<{ data: VideoLabel[] }>()(wanted),
  'video/createcate': call<null>()({ name: text }),
  'video/getseries': call<{ data: VideoLabel[] }>()(wanted),
  'video/createseries': call<null>()({ name: text }),
  'video/getseriesvideolist': call<{ data: SeriesVideo[] }>()({ video_series_id: whole }),
  /** Publishes a short video, once the operator has let it through. */
  'video/create': call<null>()({
    purchase_id: purchaseId,
    title: text,
    describe: prose,
    video_url: text,
    video_width: whole,
    video_height: whole,
    /** The cover that the server made, and the one that the user chose, if any. */
    video_image_url: text,
    cover_url: text,
    /** The keywords in their order. */
    cate_ids: joinedIds,
    /** 0: none. */
    video_series_id: whole.default(0),
    /** The place in the series that the phone expects. The server gives the next one. */
    sort_num: whole.optional(),
  }),
}
