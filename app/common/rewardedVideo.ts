import { playRewardedVideo } from '@/kit/rewardedVideo'
import { showToast } from '@/kit/messages'
import { ref } from 'vue'
import { useBusy } from './busy'
import { $http } from './http'
import { refreshUser } from './refreshUser'
import { useSession } from './session'

/**
 * Lets the user earn something by a video: `const { error, busy, run } = useRewardedVideo('change_name', reload)`.
 * `credited` runs once the own record has what was earned; `error` tells why no video came.
 */
export function useRewardedVideo(code: string, credited?: () => unknown) {
  const error = ref('')

  const { busy, run } = useBusy(async () => {
    error.value = ''
    const { waste_id } = useSession().userInfo.value
    const isEnded = await playRewardedVideo({ userId: waste_id, extra: code }).catch((failure: Error) => {
      error.value = failure.message
    })
    if (isEnded === undefined) return
    const answer = await $http('uniad/overad', 'get', { code, type: Number(isEnded) })
    if (answer.code !== 1) return
    showToast('成功!')
    await refreshUser()
    await credited?.()
  })

  return { error, busy, run }
}
