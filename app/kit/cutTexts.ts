import { showToast } from './messages'

/** Line ends don't count: a field may write them in another way, or leave them out. */
const lengthOf = (text: string) => text.replace(/\s/g, '').length

/**
 * Fields cut what is too long for them without a word. A typed character is seen to be missing, the end of a pasted
 * text is not, so the user is told.
 */
export function tellOfCutTexts() {
  addEventListener('beforeinput', ({ target, data, isComposing }) => {
    const isField = target instanceof HTMLTextAreaElement || target instanceof HTMLInputElement
    if (!isField || isComposing || !data || data.length < 2) return
    // Fields for numbers also leave out whatever is no digit.
    if (target.inputMode || target.type === 'number') return
    const { value, selectionStart, selectionEnd } = target
    const whole = lengthOf(value.slice(0, selectionStart!) + data + value.slice(selectionEnd!))
    // By then the field has taken what it takes.
    setTimeout(() => {
      if (lengthOf(target.value) < whole) showToast(`最多输入${target.value.length}个字`)
    })
  })
}
