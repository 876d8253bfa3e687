import { showAuthTipModal } from '@/common/authorizeUtils'
import { secondsToHms } from '@/common/durations'
import { outsideRooms } from '@/kit/audioRoom'
import { onAndroid } from '@/kit/device'
import { showToast } from '@/kit/messages'
import { openPermissionSettings, requestPermission } from '@/kit/permissions'
import { record } from '@/kit/recorder'
import { useIntervalFn } from '@vueuse/core'
import { onScopeDispose, readonly, ref } from 'vue'

const MICROPHONE = 'android.permission.RECORD_AUDIO'

/** Explains why the app needs the microphone, and asks for it. The user has been told why it stays closed. */
export async function mayRecord() {
  if (!(await showAuthTipModal(MICROPHONE))) return false
  if (await requestPermission(MICROPHONE)) return true
  if (onAndroid()) {
    showToast('录音权限暂未开启，请在应用设置中手动打开', { position: 'bottom' })
    setTimeout(openPermissionSettings, 800)
  } else showToast('您拒绝了录音授权，请在应用设置中手动打开', { position: 'bottom' })
  return false
}

/** Records one take after the other, each for `most` seconds at the longest. */
export function useTakes(most: number) {
  const recording = ref(false)
  /** Whole seconds since the take began. */
  const timer = ref(0)
  const { pause, resume } = useIntervalFn(() => timer.value++, 1000, { immediate: false })
  let take = new AbortController()

  /** Resolves at the end with the sound and its whole seconds; with nothing when there is none. */
  async function start() {
    timer.value = 0
    const { signal } = (take = new AbortController())
    // While the user reads and answers, the finger has left the button: then the next press records.
    if (!(await mayRecord()) || signal.aborted) return
    try {
      const file = await outsideRooms(() => record({ most, signal, started }))
      return file && { file, num: timer.value }
    } finally {
      pause()
      recording.value = false
    }
  }

  function started() {
    recording.value = true
    resume()
  }

  const stop = () => take.abort()
  onScopeDispose(stop)
  return { recording: readonly(recording), timer: readonly(timer), start, stop }
}

/** Seconds as minutes and seconds: 65 gives "01.05". */
export const runningTime = (seconds: number) => secondsToHms(seconds).replace(':', '.')
