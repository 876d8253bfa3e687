/** How wide a text is about: what isn't a Latin letter counts twice. */
const weightOf = (text: string) => text.length + text.replace(/\p{ASCII}/gu, '').length

/** The class of a bubble for a text, see `Bubble.vue`. None for texts whose weight is `fitted`. */
export function getBoxClass(text: string, fitted: number[] = []) {
  const weight = weightOf(text)
  if (!weight || fitted.includes(weight)) return ''
  if (weight < 10) return 'w200'
  if (weight < 20) return 'w300'
  return weight < 30 ? 'w400' : 'w500'
}
