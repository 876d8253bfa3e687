/** The systems' own emoji and what they draw like one: not every phone has them. */
const unsupported =
  /[\u{1F000}-\u{1FBFF}\u2122-\u2B55\u3030\u303D\u00A9\u00AE]|[\u203C-\u3299]\uFE0F|[\d#]\u20E3|[\d*#]\uFE0F\u20E3/u

export const hasUnsupportedSymbol = (text: string) => unsupported.test(text)
