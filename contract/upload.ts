import { z } from 'zod'
import { text } from './fields'

// Files travel as multipart forms, outside the typed calls. Their answers are envelopes too.

/** "common/uploadimg" answers a full address, "common/uploadavatar" a path in the bucket. */
export type PictureUpload = string

/** "common/upload" with `code` 1 for sound and 2 for video. */
export interface ClipUpload {
  /** The full address of the stored file. */
  fullurl: string
  /** Its length as hours, minutes and seconds: "00:00:05". */
  seconds: string
}

export interface VideoUpload extends ClipUpload {
  /** The full address of the cover picture. */
  toppic: string
  /** Video and cover as paths in the bucket. */
  url: string
  toppic_short: string
}

/** An uploaded voice introduction, as profiles and mentors' cards hold it. */
export const voiceClip = z.object({
  type: z.literal('audio'),
  value: text,
  seconds: text.regex(/^\d\d:\d\d:\d\d$/),
  audioPlay: z.boolean(),
})
export type VoiceClip = z.infer<typeof voiceClip>
