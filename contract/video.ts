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
