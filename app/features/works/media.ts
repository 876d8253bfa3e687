import type { Media } from '#contract/posts'

/** The pictures, videos and sounds of a post, whose `pic` holds them. */
export const mediaOf = (pic: string | undefined): Media[] => JSON.parse(pic || '[]')
