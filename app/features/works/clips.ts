import type { Media } from '#contract/posts'
import { time_to_sec } from '@/common/texts'
import { showToast } from '@/kit/messages'
import { onPageHide } from '@/kit/pages'
import { createPlayer } from '@/kit/player'
import { useTimeoutFn } from '@vueuse/core'
import { computed, onScopeDispose, ref } from 'vue'

type Clip = Pick<Media, 'value' | 'seconds'>

/**
 * Plays the sound clips of a page's posts, one at a time: a second clip returns the first to idle, and leaving the page
 * stops it. `whole` makes whole seconds of a clip's length; the editor cuts them: `useClips(Math.floor)`.
 */
export function useClips(whole = Math.round) {
  /** The address of the clip that plays; empty while none does. */
  const playing = ref('')
  const player = createPlayer(stop, () => {
    stop()
    showToast('音频丢失不能播放!')
  })
  const secondsOf = ({ seconds }: Clip) => time_to_sec(seconds, whole)

  const wait = ref(0)
  const countdown = useTimeoutFn(stop, wait, { immediate: false })

  function stop() {
    countdown.stop()
    player.stop()
    playing.value = ''
  }

  /** Starts a clip, or stops it when it is the one that plays. */
  function toggle(clip: Clip) {
    if (playing.value === clip.value) return stop()
    player.play(clip.value)
    playing.value = clip.value
    // The last of its seconds may be a part of one that was left out.
    wait.value = (secondsOf(clip) + 1) * 1000
    countdown.start()
  }

  onPageHide(stop)
  onScopeDispose(stop)
  return { playing: computed(() => playing.value), secondsOf, toggle, stop }
}

export type Clips = ReturnType<typeof useClips>
