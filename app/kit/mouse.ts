import '@vant/touch-emulator'

// On a computer the mouse is the finger. Widgets get its touches from the emulator; what a browser itself makes of
// touches is here: a finger that moves scrolls, unless a widget takes the movement, and doesn't tap at its end.

/** In px. Widgets take a little less to tell which way a finger goes. */
const TREMBLE = 12

interface Drag {
  x: number
  y: number
  /** Known once the finger has left its place. */
  scrolls?: { box?: Element; vertical: boolean }
}

let drag: Drag | undefined

/** Here the mouse marks text, as it does elsewhere on a computer. */
const takesText = ({ target }: Event) =>
  target instanceof Element && !!target.closest('input, textarea, [contenteditable]')

/** What a finger scrolls that begins to move on an element. */
function boxAround(element: Element | null, vertical: boolean) {
  for (let box = element; box; box = box.parentElement) {
    const { touchAction, overflowX, overflowY } = getComputedStyle(box)
    if (touchAction === 'none' || touchAction === (vertical ? 'pan-x' : 'pan-y')) return
    const hidden = vertical ? box.scrollHeight - box.clientHeight : box.scrollWidth - box.clientWidth
    if (hidden > 0 && /auto|scroll/.test(vertical ? overflowY : overflowX)) return box
  }
}

function move(event: TouchEvent) {
  const [touch] = event.touches
  if (!drag || !touch) return
  const { clientX: x, clientY: y } = touch
  const [right, down] = [x - drag.x, y - drag.y]
  if (!drag.scrolls) {
    if (Math.hypot(right, down) < TREMBLE) return
    const vertical = Math.abs(down) > Math.abs(right)
    drag.scrolls = {
      vertical,
      box: event.defaultPrevented ? undefined : boxAround(touch.target as Element, vertical),
    }
  }
  Object.assign(drag, { x, y })
  const { box, vertical } = drag.scrolls
  if (!(box instanceof HTMLElement) || event.defaultPrevented) return
  // It would go back at each step.
  box.style.scrollSnapType = 'none'
  box.scrollBy({ behavior: 'instant', ...(vertical ? { top: -down } : { left: -right }) })
}

window.addEventListener(
  'mousedown',
  (event) => (drag = takesText(event) ? undefined : { x: event.clientX, y: event.clientY }),
  true,
)
window.addEventListener('touchmove', move)
window.addEventListener('mouseup', () => {
  const box = drag?.scrolls?.box
  if (box instanceof HTMLElement) box.style.scrollSnapType = ''
})
window.addEventListener(
  'click',
  (event) => {
    if (drag?.scrolls) {
      event.stopImmediatePropagation()
      event.preventDefault()
    }
    drag = undefined
  },
  true,
)
for (const marking of ['selectstart', 'dragstart'])
  window.addEventListener(marking, (event) => takesText(event) || event.preventDefault())
