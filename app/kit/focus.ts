import { nextTick, type Ref, watch } from 'vue'
import { hasKeys, hideKeyboard, isTyping } from './keyboard'

// Whoever uses keys, or listens to the screen, is where the focus is: in the page in front, or in what lies over it.

interface Layer {
  element: () => HTMLElement | null | undefined
  /** What had the focus when another layer took it. */
  last?: Element | null
}

const layers: Layer[] = []
/** A covered page is inert, with all that is open over it. */
const topLayer = () => layers.findLast(({ element }) => element()?.closest('[inert]') === null)

/** On the desk each phone lies in a frame, and somebody may be typing beside it. */
const isMine = () => window.parent === window || document.hasFocus()

/** Nothing scrolls to what gets the focus: whoever taps has the page where they want it. */
const focus = (element?: Element | null) =>
  isMine() && (element as HTMLElement | null | undefined)?.focus({ preventScroll: true })

/**
 * Lets whoever listens hear what has just opened, and go on from there. It can have the focus only until something in it
 * does. Otherwise each tap on it would take a field's cursor.
 */
export function focusWhole(element: HTMLElement) {
  element.tabIndex = -1
  element.addEventListener('blur', () => element.removeAttribute('tabindex'), { once: true })
  focus(element)
}

/** The button that has lost the focus because it is disabled while its work goes on. */
let resting: HTMLElement | undefined

function rememberFocus() {
  const layer = topLayer()
  if (layer) layer.last = resting ?? document.activeElement
}

/** Gives a button its focus back once it can be pressed again, unless the user has gone on meanwhile. */
function awaitButton({ target }: FocusEvent) {
  const button = target as HTMLElement
  if (!button.matches('button:disabled')) return
  resting = button
  const observer = new MutationObserver(() => {
    observer.disconnect()
    const layer = topLayer()?.element()
    const { activeElement } = document
    if (layer?.contains(button) && (activeElement === document.body || activeElement === layer)) focus(button)
  })
  observer.observe(button, { attributeFilter: ['disabled'] })
}

export function followFocus() {
  window.addEventListener('focusout', awaitButton)
  window.addEventListener('focusin', () => (resting = undefined))
}

/** Into the layer in front, unless it is there already. What has just closed may still be drawn inside it. */
async function moveFocus(closed?: Element | null) {
  await nextTick()
  const layer = topLayer()
  const element = layer?.element()
  const { activeElement } = document
  if (!element || (element.contains(activeElement) && !closed?.contains(activeElement))) return
  const last = layer?.last ?? document.body
  focus(last)
  if (last === document.body || document.activeElement !== last) focusWhole(element)
}

/** A row that moves in its list loses the focus. */
export function keepRowFocused(rows: Ref<unknown[]>) {
  watch(rows, async () => {
    const { activeElement } = document
    await nextTick()
    if (document.activeElement === document.body) focus(activeElement)
  })
}

/** What opens over a page has the focus while it is `open`, and gives it back. */
export function takeFocus(element: Layer['element'], open = () => true) {
  watch(
    open,
    (open, _, onCleanup) => {
      if (!open) return
      const layer: Layer = { element }
      rememberFocus()
      layers.push(layer)
      void moveFocus()
      onCleanup(() => {
        layers.splice(layers.indexOf(layer), 1)
        void moveFocus(element())
      })
    },
    { immediate: true },
  )
}

/** The page in front has the focus. One that comes back has it where it was. */
export function takePageFocus(element: Layer['element'], inFront: () => boolean) {
  const page: Layer = { element }
  watch(
    inFront,
    (inFront, _, onCleanup) => {
      if (!inFront) return
      // Below all that is open.
      layers.unshift(page)
      void moveFocus()
      onCleanup(() => {
        // On a phone a field that gets the focus back would open the keyboard.
        if (!hasKeys && isTyping()) hideKeyboard()
        // Of a page that closes, the one below may be the top layer already.
        if (element()?.contains(topLayer()?.element() ?? null)) rememberFocus()
        layers.splice(layers.indexOf(page), 1)
      })
    },
    { immediate: true },
  )
}

/** What a picker's wheel offers. Only the chosen value is reached; arrow keys turn the wheel. */
export const wheelValue = '.van-picker-column__item'

const canStop = (element: HTMLElement) =>
  (element.tabIndex >= 0 || element.isContentEditable) &&
  !element.matches(`:disabled, ${wheelValue}:not(${wheelValue}--selected)`) &&
  !!element.getClientRects().length &&
  getComputedStyle(element).visibility === 'visible'

/**
 * The tab key goes round in what covers the page, and not behind it. On a page it goes backwards from the start to the
 * end: a list that loads more and more would never let anybody reach the tab bar below it.
 */
export function keepFocusInside(event: KeyboardEvent) {
  const layer = topLayer()?.element()
  const { activeElement } = document
  const isBeforeStart = event.shiftKey && activeElement === layer
  if (!layer?.matches('[aria-modal="true"]') && !(isBeforeStart && layer?.matches('[data-page]'))) return
  const stops = [...layer.querySelectorAll<HTMLElement>('*')].filter(canStop)
  if (event.shiftKey) stops.reverse()
  const goesOn = layer.contains(activeElement) && activeElement !== stops.at(-1)
  // From the layer itself the browser would go back to what lies before it.
  if (goesOn && !isBeforeStart && !layer.querySelector(wheelValue)) return
  event.preventDefault()
  const next = stops[stops.indexOf(activeElement as HTMLElement) + 1] ?? stops[0]
  // A wheel would leave its place.
  next?.focus({ preventScroll: next.matches(wheelValue) })
}
