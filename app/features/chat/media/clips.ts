import { showToast } from '@/kit/messages'
import { onPageHide } from '@/kit/pages'
import { createPlayer } from '@/kit/player'
import { computed, onUnmounted, ref } from 'vue'

/** The address of the voice clip that plays. */
const current = ref('')

const forget = () => (current.value = '')
const player = createPlayer(forget, () => {
  forget()
  showToast('语音播放失败')
})

/** A voice clip of a letter. It falls silent when its page is left. */
export function useClip(address: string) {
  const playing = computed(() => current.value === address)

  function stop() {
    if (!playing.value) return
    player.stop()
    forget()
  }
  onPageHide(stop)
  onUnmounted(stop)

  function toggle() {
    if (playing.value) return stop()
    player.play(address)
    current.value = address
  }
  return { playing, toggle }
}
