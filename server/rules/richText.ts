import { Parser } from 'htmlparser2'
import { attributesOf, isAllowed, isDropped } from '#contract/richText'

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }
const escaped = (text: string) => text.replace(/[&<>"]/g, (character) => escapes[character]!)

/** These hold nothing, and are never closed. */
const empty = new Set(['br', 'hr', 'img'])

/** HTML from a phone in the form in which it may be stored, and the text that a reader finds there. */
export function cleanHtml(sent: string) {
  let [html, text] = ['', '']
  /** So many elements that vanish surround the place. */
  let dropping = 0
  const parser = new Parser({
    onopentag(tag, given) {
      if (isDropped(tag)) dropping++
      if (dropping || !isAllowed(tag)) return
      const attributes = attributesOf(tag, given)
      if (tag === 'img' && !attributes.src) return
      const written = Object.entries(attributes).map(([name, value]) => ` ${name}="${escaped(value)}"`)
      html += `<${tag}${written.join('')}>`
    },
    ontext(part) {
      if (dropping) return
      html += escaped(part)
      text += part
    },
    onclosetag(tag) {
      if (isDropped(tag)) dropping--
      else if (!dropping && isAllowed(tag) && !empty.has(tag)) html += `</${tag}>`
    },
  })
  parser.end(sent)
  return { html, text }
}
