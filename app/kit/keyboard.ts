import { ref } from 'vue'

// Android makes the window shorter for its on-screen keyboard; an iPhone lays it over the lower end of the page.

/** The keyboard's height, 0 while it is hidden. */
export const keyboardHeight = ref(0)
/** How much of the page's lower end lies under it. */
export const keyboardCovers = ref(0)
/** The height it had when it was last seen, 0 on a phone that has not shown one. */
export const lastKeyboardHeight = ref(0)

/** Takes the keyboard away from what is about to cover the page. */
export const hideKeyboard = () => (document.activeElement as HTMLElement | null)?.blur()

/** A computer has a keyboard with real keys, which never covers anything. */
export const hasKeys = !matchMedia('(pointer: coarse)').matches

export const isTyping = () => !!document.activeElement?.matches('input, textarea, [contenteditable]')
/** Browsers hide and show their bars as well, which are lower than any keyboard. */
const lowest = 120
let wholeHeight = 0

function measure() {
  const { height, offsetTop, scale } = window.visualViewport!
  const visible = height * scale
  if (!isTyping() || visible > wholeHeight) wholeHeight = visible
  const hidden = Math.round(wholeHeight - visible)
  const shown = hidden > lowest ? hidden : 0
  keyboardHeight.value = shown
  keyboardCovers.value = shown && Math.max(0, Math.round(window.innerHeight - visible - offsetTop))
  lastKeyboardHeight.value = shown || lastKeyboardHeight.value
}

if (!hasKeys && window.visualViewport) {
  measure()
  window.visualViewport.addEventListener('resize', measure)
  window.visualViewport.addEventListener('scroll', measure)
}
