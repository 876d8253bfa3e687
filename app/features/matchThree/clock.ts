import { useIntervalFn } from '@vueuse/core'
import { computed, ref } from 'vue'

/** The seconds of the first game, of a later one, and of a unit that can be bought. */
const FIRST = 60
const LATER = 10
const UNIT = 30

/** Counts a game's time down by the clock, so that a sleeping phone doesn't stop it. */
export function useGameClock(over: (use_time: number) => void) {
  /** All seconds of the game that runs, or else of the next one. */
  const useTime = ref(FIRST)
  /** Units that count already, but go again unless they are paid for. */
  const initTimeNumber = ref(0)
  /** Paid units are not played yet, and go with the page. */
  const hasBought = ref(false)
  const running = ref(false)
  const passed = ref(0)
  let start = 0

  const timer = computed(() =>
    Math.max(0, Math.ceil(useTime.value + initTimeNumber.value * UNIT - passed.value)),
  )

  const { pause, resume } = useIntervalFn(tick, 250, { immediate: false })
  function tick() {
    passed.value = (Date.now() - start) / 1000
    if (timer.value) return
    pause()
    const played = useTime.value
    running.value = hasBought.value = false
    useTime.value = passed.value = 0
    over(played)
  }

  return {
    timer,
    running,
    initTimeNumber,
    hasBought,
    begin() {
      useTime.value ||= LATER
      running.value = true
      start = Date.now()
      resume()
    },
    /** Units that are paid for. */
    addTime(units: number) {
      useTime.value += units * UNIT
      hasBought.value = true
    },
  }
}
