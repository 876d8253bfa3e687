import { useIntervalFn } from '@vueuse/core'
import { readonly, ref } from 'vue'

/** Counts whole seconds down to 0 by the clock, so that a sleeping page does not fall behind. */
export function useCountdown() {
  const left = ref(0)
  let end = 0
  const { pause, resume } = useIntervalFn(tick, 250, { immediate: false })
  function tick() {
    left.value = Math.max(0, Math.ceil((end - Date.now()) / 1000))
    if (!left.value) pause()
  }
  function start(seconds: number) {
    end = Date.now() + seconds * 1000
    tick()
    resume()
  }
  return { left: readonly(left), start, stop: pause }
}
