import { attributesOf, isAllowed, isDropped, openedBy } from '#contract/richText'

// Foreign HTML becomes plain nodes before anything is drawn.

interface RichElement {
  tag: string
  attributes: Record<string, string>
  children: RichNode[]
}
export type RichNode = string | RichElement

function nodesOf(parent: Node): RichNode[] {
  return [...parent.childNodes].flatMap((node): RichNode[] => {
    if (node.nodeType === Node.TEXT_NODE) return node.textContent ? [node.textContent] : []
    if (!(node.nodeType === Node.ELEMENT_NODE)) return []
    const element = node as Element
    const tag = element.localName
    if (isDropped(tag)) return []
    if (!isAllowed(tag)) return nodesOf(element)
    const given = [...element.attributes].map(({ name, value }) => [name, value])
    const attributes = attributesOf(tag, Object.fromEntries(given) as Record<string, string>)
    if (tag === 'img' && !attributes.src) return []
    const href = attributes.href && openedBy(attributes.href, element.textContent)
    if (href) attributes.href = href
    else delete attributes.href
    return [{ tag, attributes, children: nodesOf(element) }]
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
