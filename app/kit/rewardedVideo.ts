import type { adCalls } from '#contract/ads'
import { askOutside } from './messages'
import { callerOf } from './services'

const askService = callerOf<typeof adCalls>('ads')

/**
 * Plays a video that earns its viewer something, `extra`, which the app server is told by the service of the videos.
 * Resolves whether it was watched to its end. Rejects when there is no video.
 */
export async function playRewardedVideo(reward: { userId: number; extra: string }) {
  const { code, data: play, msg } = await askService('start', reward)
  if (code !== 1) throw new Error(msg)
  const isEnded = await askOutside({
    app: '激励视频',
    title: '正在播放广告视频',
    text: '看完后即可获得奖励',
    choices: [
      { text: '看完视频', value: true },
      { text: '提前关闭', value: false },
    ],
  })
  if (isEnded) await askService('end', { play })
  return isEnded
}
