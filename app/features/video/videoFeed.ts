import type { Video } from '#contract/video'
import { untilAnswered } from '@/common/untilAnswered'
import { showToast } from '@/kit/messages'
import { computed, reactive, ref } from 'vue'

export interface Batch {
  data: Video[]
  /** How long the list can get. */
  total: number
  /** Where in `data` the video is that was asked for. */
  current_number: number
}

/** More videos are fetched when so few are left. */
const RESERVE = 3

/**
 * Videos to swipe through, and the one on the screen. `ask` fetches a batch: any videos, or those around the one with
 * an id. Each video is in the list once, as the latest answer had it.
 */
export function useVideoFeed(ask: (video_id: number | '') => Promise<Batch | undefined>) {
  const list = ref<Video[]>([])
  /** The first answer is still to come. */
  const loading = ref(true)
  const videoCurrent = ref(0)
  const currentObj = computed(() => list.value[videoCurrent.value])
  /** Whether the latest landing is to be seen as a movement. */
  const glides = ref(false)
  let total = 0
  let asked = 0
  let answered = 0

  const getVideoObj = untilAnswered(async (video_id: number | '') => {
    const question = ++asked
    const batch = await ask(video_id)
    loading.value = false
    // It would bring back old counts.
    if (!batch || question < answered) return
    answered = question
    total = batch.total
    const isFirst = !list.value.length
    for (const video of batch.data) {
      const place = list.value.findIndex(({ id }) => id === video.id)
      if (place < 0) list.value.push(video)
      else list.value[place] = video
    }
    if (!isFirst) return
    videoCurrent.value = batch.current_number
    // Others are shown in its place.
    if (currentObj.value?.id !== video_id) showToast('视频不存在或已被删除')
  })

  function scrollTo(index: number, animated = true) {
    if (!list.value[index]) return
    glides.value = animated
    videoCurrent.value = index
    const left = list.value.length - 1 - index
    if (left < RESERVE && list.value.length < total) void getVideoObj('')
  }

  /** The video at hand has ended. */
  function onEnded() {
    if (videoCurrent.value < list.value.length - 1) scrollTo(videoCurrent.value + 1)
    else showToast('没有更多视频..', { duration: 1500 })
  }

  return reactive({ list, loading, videoCurrent, currentObj, glides, getVideoObj, scrollTo, onEnded })
}
