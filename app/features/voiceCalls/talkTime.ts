import { useIntervalFn } from '@vueuse/core'
import { computed, ref } from 'vue'

/** From how many seconds left the payer is warned, and how many are left at the end. */
const WARNING = 40
const LAST = 1

/**
 * Counts how long somebody talks, and warns whoever pays for it before the balance is used up; `end` runs when it
 * is. `TalkTimeNotices` shows what there is to tell.
 */
export function useTalkTime(end: () => void) {
  /** Seconds since the talk began, by the clock, so that a sleeping page does not fall behind. */
  const openvoicetime = ref(0)
  /** How many seconds the balance pays for, from the beginning. */
  const allowtime = ref(Infinity)
  const remainingtime = computed(() => Math.floor(allowtime.value - openvoicetime.value))
  const notice = ref<'warning' | 'ended'>()
  let quiet = false
  let begun = 0
  /** What the server has counted. */
  let counted = 0
  const { pause, resume, isActive } = useIntervalFn(tick, 250, { immediate: false })

  function countFrom(seconds: number) {
    begun = Date.now() - seconds * 1000
    counted = seconds
    resume()
  }

  function tick() {
    const before = remainingtime.value
    openvoicetime.value = Math.floor((Date.now() - begun) / 1000)
    if (remainingtime.value <= LAST) {
      pause()
      tell('ended')
      end()
    } else if (remainingtime.value <= WARNING && before > WARNING) tell('warning')
  }

  function tell(news: 'warning' | 'ended') {
    if (!quiet) notice.value = news
  }

  /** Takes a new allowance, of which the payer hears again. */
  function allow(seconds: number) {
    if (seconds === allowtime.value) return
    allowtime.value = seconds
    if (remainingtime.value > WARNING) notice.value = undefined
    quiet = false
  }

  return {
    openvoicetime,
    remainingtime,
    notice,
    allow,
    /** Without an allowance somebody else pays. */
    start(allowed = Infinity) {
      allowtime.value = allowed
      notice.value = undefined
      quiet = false
      openvoicetime.value = 0
      countFrom(0)
    },
    /** Goes on from what the server has counted. It tells whole seconds, so one more or less is no difference. */
    follow(seconds: number) {
      counted = seconds
      if (!isActive.value || Math.abs(seconds - openvoicetime.value) > 1) countFrom(seconds)
    },
    /** Stands still until `follow`. */
    hold() {
      pause()
      openvoicetime.value = counted
    },
    /** The notice of a forced end stays until it is read. */
    stop() {
      pause()
      if (notice.value === 'warning') notice.value = undefined
    },
    /** The payer is buying star coins, and needs no more notices until there is a new allowance. */
    hush() {
      notice.value = undefined
      quiet = true
    },
  }
}
