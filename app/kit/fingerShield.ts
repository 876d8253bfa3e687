import { refAutoReset, useEventListener } from '@vueuse/core'

/** In milliseconds: slower taps are no double tap. */
const GAP = 600

let tap = { x: 0, y: 0, time: -GAP }
const note = ({ clientX: x, clientY: y }: MouseEvent) => (tap = { x, y, time: performance.now() })
useEventListener('click', note, { capture: true })
const timeLeft = () => tap.time + GAP - performance.now()

/** The place that takes no taps now, see `shieldFinger`. */
export const shielded = refAutoReset<typeof tap | undefined>(undefined, timeLeft)

/**
 * To be called when something opens or closes over a page: the second tap of a double tap was meant for what the first
 * one has hit, and not for what now lies there, which may cost money. Everywhere else the phone takes taps at once.
 */
export function shieldFinger() {
  if (timeLeft() > 0) shielded.value = tap
}
