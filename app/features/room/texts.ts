/** The start of a name, where there is little room. */
export const ellipsis = (name = '', most = 7) => [...name].slice(0, most).join('')

/** How wide a text is about: other than Latin letters count twice. */
const weightOf = (text: string) =>
  text.length +
  Array.from({ length: text.length }, (_, place) => text.charCodeAt(place)).filter((code) => code > 127)
    .length

/** The class of a bubble for a text, see `RoomBubble.vue`. */
export function getBoxClass(text: string) {
  const weight = weightOf(text)
  if (!weight) return ''
  if (weight < 10) return 'w200'
  if (weight < 20) return 'w300'
  return weight < 30 ? 'w400' : 'w500'
}
