import { onLongPress, useEventListener } from '@vueuse/core'
import type { Ref } from 'vue'

/** Swallows the tap that may end a long press, wherever that lands: something may have come under the finger. */
function swallowRelease() {
  // Keys tap without a finger, which the browser counts as no click.
  const swallow = (event: MouseEvent) => event.detail && event.stopPropagation()
  window.addEventListener('click', swallow, true)
  const end = () => window.removeEventListener('click', swallow, true)
  window.addEventListener('pointerdown', end, { capture: true, once: true })
}

/**
 * Calls `held` after a long press, and by the menu key, which stands for it on a keyboard. The tap that may end a long
 * press does nothing more, unless `held` answers false.
 */
export function onHold(
  target: Readonly<Ref<HTMLElement | null>>,
  held: (event: PointerEvent) => unknown,
  delay?: number,
) {
  onLongPress(target, (event) => held(event) !== false && swallowRelease(), { delay })
  useEventListener(target, 'contextmenu', (event) => {
    event.preventDefault()
    const { button, pointerType } = event as PointerEvent
    if (button !== 2 && pointerType !== 'touch') held(event as PointerEvent)
  })
}
