// Foreign HTML becomes plain nodes before anything is drawn: only what is listed here is let through, so no
// text of another user can run, style the page or reach for an address of its own.

interface RichElement {
  tag: string
  attributes: Record<string, string>
  children: RichNode[]
}
export type RichNode = string | RichElement

const tags = new Set(
  'a b blockquote br code div em h1 h2 h3 h4 h5 h6 hr i img li ol p pre s span strong sub sup u ul'.split(
    ' ',
  ),
)
/** These vanish with all they hold; any other unknown tag leaves its text. */
const dropped = new Set('script style template iframe object noscript head title svg math'.split(' '))

const colour = /^(#[\da-f]{3,8}|rgba?\([\d\s.,%/]+\)|[a-z]+)$/i
const styles: Record<string, RegExp> = {
  color: colour,
  'background-color': colour,
  'font-weight': /^(bold|bolder|normal|\d00)$/,
  'font-style': /^(italic|normal)$/,
  'text-align': /^(left|right|center|justify)$/,
  'text-decoration': /^(underline|line-through|none)$/,
}

const isWebAddress = (address: string) => /^https?:\/\//i.test(address)
const isPage = (address: string) => address.startsWith('/pages/')

function styleOf(text: string) {
  const declarations = text
    .split(';')
    .map((declaration) => declaration.split(/:(.*)/s).map((part) => part.trim()))
  return declarations
    .filter(([name = '', value = '']) => styles[name.toLowerCase()]?.test(value))
    .map(([name, value]) => `${name}: ${value}`)
    .join('; ')
}

function attributesOf(element: Element): Record<string, string> {
  const attributes: Record<string, string> = {}
  const take = (name: string, value: string) => value && (attributes[name] = value)
  take('style', styleOf(element.getAttribute('style') ?? ''))

  const address = (name: string) => element.getAttribute(name)?.trim() ?? ''
  if (element.localName === 'a' && (isWebAddress(address('href')) || isPage(address('href'))))
    take('href', address('href'))
  if (element.localName === 'img') {
    take('src', isWebAddress(address('src')) ? address('src') : '')
    take('alt', element.getAttribute('alt') ?? '')
  }
  return attributes
}

function nodesOf(parent: Node): RichNode[] {
  return [...parent.childNodes].flatMap((node): RichNode[] => {
    if (node.nodeType === Node.TEXT_NODE) return node.textContent ? [node.textContent] : []
    if (!(node.nodeType === Node.ELEMENT_NODE)) return []
    const element = node as Element
    const tag = element.localName
    if (dropped.has(tag)) return []
    if (!tags.has(tag)) return nodesOf(element)
    const attributes = attributesOf(element)
    return tag === 'img' && !attributes.src ? [] : [{ tag, attributes, children: nodesOf(element) }]
  })
}

/** Reads HTML into nodes that are safe to draw. */
export function htmlToNodes(html: string): RichNode[] {
  // A parsed document neither runs scripts nor fetches pictures.
  return nodesOf(new DOMParser().parseFromString(html, 'text/html').body)
}

/** The bare text of HTML. */
export const textOf = (nodes: RichNode[]): string =>
  nodes.map((node) => (typeof node === 'string' ? node : textOf(node.children))).join('')
