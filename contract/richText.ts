import { turnsTexts } from './titles'

// What posts and other HTML of users may hold. The server lets nothing else into a stored text, and phones draw
// nothing else, wherever a text comes from. So no text of another user can run, style the page or reach for an
// address of its own: a picture on a stranger's server would tell who reads the text.

const tags = new Set(
  'a b blockquote br code div em h1 h2 h3 h4 h5 h6 hr i img li ol p pre s span strong sub sup u ul'.split(
    ' ',
  ),
)
/** These vanish with all they hold; any other unknown tag leaves its text. */
const dropped = new Set('script style template iframe object noscript head title svg math'.split(' '))

export const isAllowed = (tag: string) => tags.has(tag)
export const isDropped = (tag: string) => dropped.has(tag)

const colour = /^(#[\da-f]{3,8}|rgba?\([\d\s.,%/]+\)|[a-z]+)$/i
const styles: Record<string, RegExp> = {
  color: colour,
  'background-color': colour,
  'font-weight': /^(bold|bolder|normal|\d00)$/,
  'font-style': /^(italic|normal)$/,
  'text-align': /^(left|right|center|justify)$/,
  'text-decoration': /^(underline|line-through|none)$/,
  width: /^auto$/,
  display: /^inline-block$/,
}

/** "https://a.cn/b" anywhere, nothing but "a.cn/b", or a common one such as "a.com" among other words. */
const shownAddress =
  /https?:\/\/[\w.~:/?#[\]@!$&'()*+,;=%-]+|^[\p{L}\p{N}.-]+\.([a-z]{2,}|中国)(:\d+)?([/?#]\S*)?$|([a-z\d-]+\.)+(com|cn|net|org)(?![a-z\d-])/iu

const isWebAddress = (address: string) => /^https?:\/\//i.test(address)
/** Of the app's own pages only this: others show what their address says, and would seem to speak for the app. */
const isTopic = (address: string) => address.startsWith('/pages/publish/topic?')

function styleOf(text: string) {
  const declarations = text
    .split(';')
    .map((declaration) => declaration.split(/:(.*)/s).map((part) => part.trim()))
  return declarations
    .filter(([name = '', value = '']) => styles[name.toLowerCase()]?.test(value))
    .map(([name, value]) => `${name}:${value};`)
    .join('')
}

/**
 * What a link opens. Readers trust an address that they read, so that one opens, wherever the link was to go. A text that
 * may read otherwise than it is written opens nothing.
 */
export function openedBy(address: string, text: string) {
  if (!isWebAddress(address)) return address
  if (turnsTexts(text)) return ''
  const seen = text
    .normalize('NFKC')
    .replace(/\p{Default_Ignorable_Code_Point}/gu, '')
    .trim()
  const shown = shownAddress.exec(seen)?.[0]
  if (!shown) return address
  return isWebAddress(shown) ? shown : `https://${shown}`
}

/** The attributes that an element of an allowed tag keeps. Pictures are named by their path on the app server. */
export function attributesOf(tag: string, given: Record<string, string>): Record<string, string> {
  const attributes: Record<string, string> = {}
  const take = (name: string, value = '') => value && (attributes[name] = value)
  const address = (given.href ?? '').trim()

  // The marks of topics are numbered.
  if ((tag === 'a' || tag === 'span') && /^talk\d+$/.test(given.id ?? '')) take('id', given.id)
  if (tag === 'a' && (isWebAddress(address) || isTopic(address))) take('href', address)
  if (tag === 'img') {
    take('src', /^(?:https?:\/\/[^/]+)?(\/oss(?:\/[\w-][\w.-]*)+)$/.exec(given.src ?? '')?.[1])
    take('alt', given.alt?.slice(0, 20))
    take('width', /^[1-9]\d{0,3}$/.exec(given.width ?? '')?.[0])
  }
  take('style', styleOf(given.style ?? ''))
  return attributes
}
