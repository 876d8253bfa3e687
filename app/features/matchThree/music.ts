import { onPageHide } from '@/kit/pages'
import { createPlayer } from '@/kit/player'
import music from '@/static/xiaoxiaole/music.m4a'
import { onUnmounted, readonly, ref } from 'vue'

/** The music of the game, which plays once when it is switched on, and only while the page is seen. */
export function useMusic() {
  const playing = ref(false)
  const player = createPlayer(() => (playing.value = false))

  function doSoundOpen() {
    player.play(music)
    playing.value = true
  }
  function doSoundClose() {
    player.stop()
    playing.value = false
  }
  onPageHide(doSoundClose)
  onUnmounted(doSoundClose)

  return { playing: readonly(playing), switchSound: () => (playing.value ? doSoundClose() : doSoundOpen()) }
}
