import { z } from 'zod'
import { call, type PagedData } from './call'
import { paging, whole } from './fields'
import type { PublicProfile } from './user'

/** A short video. */
export interface Video {
  id: number
  /** The uploader. */
  waste_id: number
  user: PublicProfile
  title: string
  describe: string
  /** Its keywords. */
  cates: { id: number; name: string }[]
  /** Full addresses: of the file, of the cover that the uploader chose, if any, and of the server's own. */
  video_url: string
  cover_url: string
  video_image_url: string
  /** In pixels. */
  video_width: number
  video_height: number
  /** The series that it belongs to, if any. */
  ser_name: string
  like_number: number
  talks: number
  collection_number: number
  share_number: number
  gift_number: number
  /** Names the stored file. */
  vod_id: string
}

/** The uploader may have chosen a cover; otherwise it is a picture of the video itself. */
export const coverOf = ({ cover_url, video_image_url }: Video) => cover_url || video_image_url

/** Lists of videos, by the numbers that phones send. */
export const VideoList = { newest: 0, followed: 1, sameCity: 2 } as const

export const videoCalls = {
  /** `navType`: one of `VideoList`; the newest without one. */
  'video/pagelist': call<PagedData<Video>>()({
    ...paging,
    navType: whole.pipe(z.enum(VideoList)).default(VideoList.newest),
    total: whole.optional(),
  }),
  /**
   * A few videos, others each time. `video_id` names one that has to be among them, at the place `current_number`.
   * `total` counts all that the user may watch.
   */
  'video/randvideolist': call<Video[], { total: number; current_number: number }>()({
    video_id: z.union([whole, z.literal('')]).default(''),
  }),
  /** The list holds the video, or nothing once it is gone. */
  'video/videoinfo': call<Video[]>()({ video_id: whole }),
}
