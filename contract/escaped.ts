// Posts are stored as escaped HTML: the editor's markup in a form that passes every system as plain text.

const escapes: [RegExp, string][] = [
  [/&/g, '&amp;'],
  [/</g, '&lt;'],
  [/>/g, '&gt;'],
  [/\s/g, '&nbsp;'],
  [/'/g, '&#39;'],
  [/"/g, '&quot;'],
]

const characters: Record<string, string> = {
  '&amp;nbsp;': ' ',
  '&amp;': '&',
  '&lt;': '<',
  '&gt;': '>',
  '&nbsp;': ' ',
  '&#39;': "'",
  '&quot;': '"',
}

export const htmlEncodeByRegExp = (text: string) =>
  escapes.reduce((escaped, [character, escape]) => escaped.replace(character, escape), text)

/**
 * Gives back the markup of an escaped text. It is read once, so that a typed "<", which the editor writes as
 * "&lt;", stays text.
 */
export const markupOf = (text: string) =>
  text.replace(/&amp;nbsp;|&amp;|&lt;|&gt;|&nbsp;|&#39;|&quot;/g, (escape) => characters[escape]!)

/** The same for a reader: an editor's first empty paragraph becomes a blank. */
export const htmlDecodeByRegExp = (text: string) => markupOf(text).replace('<p><br></p>', ' ')
