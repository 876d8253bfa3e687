import { randomBytes } from 'node:crypto'
import { adCalls } from '#contract/ads'
import { Refusal } from '../answer'
import type { Work } from '../database'
import { countUse } from '../limits'
import { serve } from '../serve'

// Stands in for the service of rewarded videos. It knows which videos it has started for whom, and our server has it
// say whether one of them was watched.

const MINUTES = 30

interface Play {
  userId: number
  extra: string
  watched: boolean
  expires_at: number
}

const plays = new Map<string, Play>()

export const ads = serve(adCalls, {
  start: ({ now, address }, { userId, extra }) => {
    countUse({ rewardedVideos: address })
    for (const [number, { expires_at }] of plays) if (expires_at <= now) plays.delete(number)
    const number = randomBytes(24).toString('base64url')
    plays.set(number, { userId, extra, watched: false, expires_at: now + MINUTES * 60 })
    return number
  },
  end: (_, { play }) => {
    const started = plays.get(play)
    if (!started) throw new Refusal('没有播放过这个视频')
    started.watched = true
  },
})

/** Whether a user has watched a video for something. Each video counts once. */
export function redeemVideo({ now }: Work, userId: number, extra: string) {
  for (const [number, play] of plays)
    if (play.watched && play.userId === userId && play.extra === extra && play.expires_at > now)
      return plays.delete(number)
  return false
}
