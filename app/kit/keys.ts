import { keepFocusInside } from './focus'
import { pressBack } from './runtime'

// What a tap does, keys do as well.

const tapped = ['button', 'checkbox', 'link', 'radio', 'switch', 'tab'].map((role) => `[role=${role}]`).join()
/** What browsers tap themselves. */
const native = 'a, button, input'

function tapByKey(event: KeyboardEvent) {
  const target = event.target as HTMLElement
  if (!target.matches(tapped) || target.matches(native)) return
  event.preventDefault()
  if (!event.repeat) target.click()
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

const keys: Record<string, (event: KeyboardEvent) => void> = {
  Enter: tapByKey,
  ' ': tapByKey,
  ArrowLeft: changeTab,
  ArrowRight: changeTab,
  Tab: keepFocusInside,
  // Whoever presses it by habit wants to close something, not the app.
  Escape: () => pressBack(() => {}),
}

/** Only those who use keys are shown where the focus is. */
const showFocus = (shown: boolean) => document.documentElement.classList.toggle('uses-keys', shown)

export function listenToKeys() {
  window.addEventListener('keydown', (event) => {
    // The key belongs to the word that is being composed.
    if (event.isComposing || event.keyCode === 229) return
    showFocus(true)
    if (!event.defaultPrevented) keys[event.key]?.(event)
  })
  window.addEventListener('pointerdown', () => showFocus(false), true)
}
