import { onLongPress, useEventListener } from '@vueuse/core'
import type { Ref } from 'vue'

/**
 * Calls `held` after a long press, and by the menu key, which stands for it on a keyboard. The tap that may end a long
 * press does nothing more, unless `held` answers false.
 */
export function onHold(
  target: Readonly<Ref<HTMLElement | null>>,
  held: (event: PointerEvent) => unknown,
  delay?: number,
) {
  let wasHeld = false
  onLongPress(target, (event) => (wasHeld = held(event) !== false), { delay })
  useEventListener(target, 'pointerdown', () => (wasHeld = false))
  // Keys tap without a finger, which the browser counts as no click.
  useEventListener(target, 'click', (event) => wasHeld && event.detail && event.stopPropagation(), true)
  useEventListener(target, 'contextmenu', (event) => {
    event.preventDefault()
    const { button, pointerType } = event as PointerEvent
    if (button !== 2 && pointerType !== 'touch') held(event as PointerEvent)
  })
}
