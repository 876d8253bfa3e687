import { Parser } from 'htmlparser2'
import { attributesOf, isAllowed, isDropped, openedBy } from '#contract/richText'
import { Refusal } from '../answer'

const escapes: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;' }
const escaped = (text: string) => text.replace(/[&<>"]/g, (character) => escapes[character]!)

function opening(tag: string, attributes: Record<string, string>) {
  const written = Object.entries(attributes)
    .filter(([, value]) => value)
    .map(([name, value]) => ` ${name}="${escaped(value)}"`)
  return `<${tag}${written.join('')}>`
}

/** These hold nothing, and are never closed. */
const empty = new Set(['br', 'hr', 'img'])

/**
 * Far more than a full post has. Browsers mend wrong nesting by copying all open elements for each new paragraph, so a
 * short text of many could keep every phone busy that shows it.
 */
const [MOST, DEEPEST] = [6000, 10]
/**
 * The same for what is not kept: signs that begin a tag or stand for a character, and open elements of any kind. The
 * parser goes through all of these for each tag, and everybody else waits meanwhile.
 */
const [SIGNS, OPEN] = [20_000, 100]

const tooComplex = () => new Refusal('内容格式太复杂，请简化后再发布')

/**
 * HTML from a phone in the form in which it may be stored, and the text that a reader finds there. Posts have their
 * pictures beside it, other texts within.
 */
export function cleanHtml(sent: string, mostPictures = 0) {
  if (sent.split(/[<&]/, SIGNS + 1).length > SIGNS) throw tooComplex()
  const html: string[] = []
  let text = ''
  /** The links around the place, and where the text of each begins. */
  const links: { attributes: Record<string, string>; place: number; from: number }[] = []
  /** So many elements that vanish surround the place. */
  let dropping = 0
  let elements = 0
  let pictures = 0
  /** So many elements surround the place, and so many of them are allowed. */
  let open = 0
  let depth = 0
  const takes = (tag: string) => isAllowed(tag) && (tag !== 'img' || mostPictures > 0)
  const parser = new Parser({
    onopentag(tag, given) {
      if (++open > OPEN) throw tooComplex()
      if (isDropped(tag)) dropping++
      if (dropping || !takes(tag)) return
      const attributes = attributesOf(tag, given)
      // One from a stranger's server.
      if (tag === 'img' && !attributes.src) return
      if (tag === 'img' && ++pictures > mostPictures) throw new Refusal(`最多插入${mostPictures}张图片`)
      if (!empty.has(tag)) depth++
      if (++elements > MOST || depth > DEEPEST) throw tooComplex()
      if (tag === 'a') links.push({ attributes, place: html.length, from: text.length })
      html.push(opening(tag, attributes))
    },
    ontext(part) {
      if (dropping) return
      html.push(escaped(part))
      text += part
    },
    onclosetag(tag) {
      open--
      if (isDropped(tag)) dropping--
      if (dropping || !takes(tag) || empty.has(tag)) return
      depth--
      html.push(`</${tag}>`)
      if (tag !== 'a') return
      const { attributes, place, from } = links.pop()!
      if (attributes.href) attributes.href = openedBy(attributes.href, text.slice(from))
      html[place] = opening(tag, attributes)
    },
  })
  parser.end(sent)
  return { html: html.join(''), text }
}
