import { followFocus, keepFocusInside, wheelValue } from './focus'
import { isTyping } from './keyboard'
import { isMasked } from './messages'
import { settling } from './pages'
import { pressBack } from './runtime'

// What a tap does, keys do as well.

const tapped = ['button', 'checkbox', 'link', 'radio', 'switch', 'tab'].map((role) => `[role=${role}]`).join()
/** What browsers tap themselves. */
const native = 'a, button, input'

function tapByKey(event: KeyboardEvent) {
  if (isTyping()) return
  const target = event.target as HTMLElement
  // A key that is held down would go on with whatever has the focus next.
  if (event.repeat || settling.value || isMasked()) return event.preventDefault()
  if (!target.matches(tapped) || target.matches(native)) return
  event.preventDefault()
  target.click()
}

/** Only the chosen one of several tabs is reached by the tab key. */
function changeTab(event: KeyboardEvent) {
  const tab = event.target as HTMLElement
  if (!tab.matches('[role=tab]')) return
  const tabs = [...tab.closest('[role=tablist]')!.querySelectorAll<HTMLElement>('[role=tab]')]
  const step = event.key === 'ArrowRight' ? 1 : -1
  const next = tabs[(tabs.indexOf(tab) + step + tabs.length) % tabs.length]!
  event.preventDefault()
  next.focus()
  next.click()
}

function turnWheel(event: KeyboardEvent) {
  const value = event.target as HTMLElement
  if (!value.matches(wheelValue)) return
  event.preventDefault()
  const next = event.key === 'ArrowDown' ? value.nextElementSibling : value.previousElementSibling
  if (!(next instanceof HTMLElement)) return
  next.focus({ preventScroll: true })
  next.click()
}

const keys: Record<string, (event: KeyboardEvent) => unknown> = {
  Enter: tapByKey,
  ' ': tapByKey,
  ArrowLeft: changeTab,
  ArrowRight: changeTab,
  ArrowUp: turnWheel,
  ArrowDown: turnWheel,
  Tab: keepFocusInside,
  // Whoever presses it by habit wants to close something, not the app.
  Escape: ({ repeat }) => repeat || pressBack(() => {}),
}

/** Only those who use keys are shown where the focus is. */
const showFocus = (shown: boolean) => document.documentElement.classList.toggle('uses-keys', shown)

export function listenToKeys() {
  followFocus()
  window.addEventListener('keydown', (event) => {
    // The key belongs to the word that is being composed.
    if (event.isComposing || event.keyCode === 229) return
    showFocus(true)
    if (!event.defaultPrevented) keys[event.key]?.(event)
  })
  window.addEventListener('pointerdown', () => showFocus(false), true)
}
