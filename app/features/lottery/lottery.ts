import { useTimeoutFn } from '@vueuse/core'
import { ref } from 'vue'
import { showToast } from '@/kit/messages'

export interface Award {
  name: string
  /** The address of a picture. */
  image?: string
  /** The cell takes part in a draw whose number, from 1 to 100, isn't higher. */
  percentage: number
}

/** The cell by which a run starts. */
export const START = 4
/** The cells around it, clockwise. */
const ring = [0, 1, 2, 5, 8, 7, 6, 3]
/** After so many steps, four times around, the light goes on slowly to the prize. */
const QUICK = 32

/** Draws the cell on which the next run ends. */
export function drawPrize(awards: Award[]) {
  const drawn = Math.round(99 * Math.random() + 1)
  const candidates = awards.flatMap(({ percentage }, cell) => (percentage >= drawn ? cell : []))
  return candidates[Math.floor(Math.random() * candidates.length)]!
}

function pauseAfter(steps: number) {
  if (steps < 4) return 200
  return steps < QUICK ? 50 : 500
}

/** Sends a light around the start cell until it stops on the prize. */
export function useLottery(won: (prize: number) => void) {
  /** The cell that is lit. */
  const sel = ref<number>()
  let prize = 0
  let steps = 0

  const pause = ref(0)
  const { isPending: running, start: wait } = useTimeoutFn(step, pause, { immediate: false })
  function step() {
    steps++
    sel.value = ring[(ring.indexOf(sel.value!) + 1) % ring.length]!
    if (steps > QUICK && sel.value === prize) return won(prize)
    pause.value = pauseAfter(steps)
    wait()
  }

  return {
    sel,
    begin(sjNum: number) {
      if (running.value) return showToast('请勿频繁点击', { position: 'bottom' })
      prize = sjNum
      steps = 0
      step()
    },
  }
}
