import { fromJson } from '#contract/jsonText'
import { moodColours } from '#contract/moodColours'

const outline = ['1px 0', '-1px 0', '0 1px', '0 -1px'].map((side) => `${side} 0.5px #7a5c00`).join()

/** White text on one of the colours of labels. Some are as light as the text, and on yellow it needs an outline. */
export const onColour = (background: string) => ({
  background,
  color: '#fff',
  textShadow: background === '#ffeb3b' ? outline : '0 0 2px rgb(0 0 0 / 45%)',
})

/** How a label looks in the colour of its number, or of its place among others. */
export const labelStyle = (place: number) => onColour(moodColours[place % moodColours.length]!)

/** The mood tag in use, as `use_label` holds it. */
interface MoodTag {
  title: string
  /** The hexadecimal digits of a colour: six, or three. */
  label_bg: string
}

/** Reads `use_label`; nothing when no tag is in use. */
export function readLabel(text = '') {
  const label = fromJson<MoodTag>(text)
  return label?.title ? label : undefined
}
