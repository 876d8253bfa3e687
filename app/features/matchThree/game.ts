import { useTimeoutFn } from '@vueuse/core'
import { ref, shallowRef } from 'vue'
import { clearMarked, dealBoard, findRun, type Match, type Star, tapStar } from './board'
import { useGameClock } from './clock'

/** For how long stars blink before they go, in milliseconds. */
const BLINKING = 500

export interface Played {
  score: number
  use_time: number
}

/** A game against the clock. `over` gets what was reached when the time has run out; the next one begins at 0. */
export function useGame(over: (played: Played) => void) {
  const board = shallowRef(dealBoard())
  const selected = shallowRef<Star>()
  /** What blinks now, and what it scored. */
  const match = shallowRef<Match>()
  const score = ref(0)

  const clock = useGameClock((use_time) => {
    const played = { score: score.value, use_time }
    score.value = 0
    over(played)
  })

  const {
    isPending: is_blinking,
    start: clearSoon,
    stop: keepBoard,
  } = useTimeoutFn(
    () => {
      board.value = clearMarked(board.value, match.value!.marked)
      match.value = undefined
      if (clock.running.value) scan()
    },
    BLINKING,
    { immediate: false },
  )

  function clear(found: Match) {
    selected.value = undefined
    match.value = found
    score.value += found.points
    clearSoon()
  }

  /** Runs that nobody has made are cleared too, one after the other. */
  function scan() {
    const run = findRun(board.value)
    if (run) clear(run)
  }

  return {
    board,
    selected,
    match,
    score,
    ...clock,

    clickEvent(star: Star) {
      if (is_blinking.value) return
      const { board: next, ...found } = tapStar(board.value, star, selected.value)
      board.value = next
      if (found.points) clear(found)
      else selected.value = star
    },

    /** In a game that runs, its clock goes on. */
    doBegin() {
      if (!clock.running.value) clock.begin()
      if (!is_blinking.value) scan()
    },

    doRefresh() {
      keepBoard()
      match.value = selected.value = undefined
      board.value = dealBoard()
    },
  }
}
