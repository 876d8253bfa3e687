import { refAutoReset, useEventListener } from '@vueuse/core'

let tap = { x: 0, y: 0 }
const note = ({ clientX: x, clientY: y }: MouseEvent) => (tap = { x, y })
useEventListener('click', note, { capture: true })

/** The place that takes no taps now, see `shieldFinger`. A slow double tap is over within 600 milliseconds. */
export const shielded = refAutoReset<typeof tap | undefined>(undefined, 600)

/**
 * To be called when something opens or closes over a page: the next tap at the last place was meant for what lay there
 * before, and not for what has come, which may cost money. Everywhere else the phone takes taps at once.
 */
export const shieldFinger = () => void (shielded.value = tap)
