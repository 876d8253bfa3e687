/** The mood tag in use, as `use_label` holds it. */
export interface MoodTag {
  title: string
  /** The hexadecimal digits of a colour: six, or three. */
  label_bg: string
}

/** Reads `use_label`; nothing when no tag is in use. */
export function readLabel(text: string | undefined): MoodTag | undefined {
  const label = text ? (JSON.parse(text) as Partial<MoodTag>) : {}
  return label.title ? (label as MoodTag) : undefined
}
