import { emojilist } from '#contract/emojis'
import { emojiUrl } from './textNodes'

/** The picture on a red packet, `face_gif`. */
export interface Cover {
  url: string
  /** As it is shown, in px. */
  width: number
  height: number
  /** 0: it stands still. 1: a GIF. */
  type: 0 | 1
}

const square = (url: string, side: number, type: Cover['type']): Cover => {
  return { url, width: side, height: side, type }
}

export const emojiCover = (file: string) => square(emojiUrl(file), 30, 0)
export const pictureCover = (url: string) => square(url, 50, 1)
export const plainCover = square(emojiUrl(emojilist[0]!.url), 24, 0)
