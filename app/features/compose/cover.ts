import { emojilist } from '#contract/emojis'
import type { Cover } from '#contract/redPackets'
import { emojiUrl } from './textNodes'

const square = (url: string, side: number, type: Cover['type']): Cover => {
  return { url, width: side, height: side, type }
}

export const emojiCover = (file: string) => square(emojiUrl(file), 30, 0)
export const pictureCover = (url: string) => square(url, 50, 1)
export const plainCover = square(emojiUrl(emojilist[0]!.url), 24, 0)
