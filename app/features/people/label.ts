import { moodColours } from '#contract/moodColours'

/** How a label looks in the colour of its number, or of its place among others. */
export function labelStyle(place: number) {
  const background = moodColours[place % moodColours.length]!
  // White can't be read on yellow.
  return { background, color: background === '#ffeb3b' ? '#5b4a00' : '#fff' }
}

/** The mood tag in use, as `use_label` holds it. */
interface MoodTag {
  title: string
  /** The hexadecimal digits of a colour: six, or three. */
  label_bg: string
}

/** Reads `use_label`; nothing when no tag is in use. */
export function readLabel(text: string | undefined): MoodTag | undefined {
  const label = text ? (JSON.parse(text) as Partial<MoodTag>) : {}
  return label.title ? (label as MoodTag) : undefined
}
