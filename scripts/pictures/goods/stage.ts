import type { Shape } from './cutouts'
import type { Backdrop } from './sets'

interface Place {
  x: number
  /** The longer side of the thing. */
  size: number
  /** A CSS filter that gives it another colour. */
  tint?: string
}

const filters = `<defs>
  <filter id="cast" x="-20%" y="-20%" width="140%" height="140%"><feColorMatrix values="0 0 0 0 .06  0 0 0 0 .04  0 0 0 0 .12  0 0 0 1 0"/><feGaussianBlur stdDeviation="7"/></filter>
  <filter id="contact" x="-30%" y="-200%" width="160%" height="500%"><feGaussianBlur stdDeviation="7 4"/></filter>
  <filter id="drop" x="-20%" y="-20%" width="150%" height="150%"><feDropShadow dx="5" dy="7" stdDeviation="4" flood-color="#1a1030" flood-opacity=".3"/><feDropShadow dx="14" dy="20" stdDeviation="14" flood-color="#1a1030" flood-opacity=".22"/></filter>
</defs>`

/** Puts things onto a set, one in front of the other, with their shadows. */
export function openStage({ ground, floor, gloss = 0, dark = false }: Backdrop) {
  const parts = [filters, ground]
  const names = new Map<Shape, string>()

  /** Each drawing is written down once, however often it shows. */
  function copyOf(thing: Shape) {
    const known = names.get(thing)
    if (known) return `<use href="#${known}"/>`
    const name = `thing${names.size}`
    names.set(thing, name)
    parts.push(`<defs><g id="${name}">${thing.markup}</g></defs>`)
    return `<use href="#${name}"/>`
  }

  const coloured = (drawing: string, tint?: string) =>
    tint ? `<g style="filter:${tint}">${drawing}</g>` : drawing

  return {
    floor,
    dark,
    /** Whether the name of the goods is written on it. */
    titled: false,
    add: (markup: string) => void parts.push(markup),
    stand(thing: Shape, { x, size, tint, foot = floor }: Place & { foot?: number }) {
      const drawing = coloured(copyOf(thing), tint)
      const scale = size / 100
      const width = thing.width * scale
      const toFoot = `scale(${scale}) translate(${-thing.width / 2} ${-thing.height})`
      if (gloss)
        parts.push(
          `<g transform="translate(${x} ${foot}) scale(1 -1) ${toFoot}" opacity="${gloss}">${drawing}</g>`,
        )
      parts.push(`<g transform="translate(${x} ${foot - 4}) skewX(-48) scale(1 .3) ${toFoot}" filter="url(#cast)" opacity=".26">${drawing}</g>
        <ellipse cx="${x}" cy="${foot - 3}" rx="${width * 0.43}" ry="${6 + width * 0.022}" fill="#120a20" opacity=".42" filter="url(#contact)"/>
        <g transform="translate(${x} ${foot}) ${toFoot}">${drawing}</g>`)
    },
    /** Seen from above, or hanging on a wall. */
    lay(thing: Shape, { x, y, size, tint, turn = 0 }: Place & { y: number; turn?: number }) {
      const drawing = coloured(copyOf(thing), tint)
      parts.push(
        `<g filter="url(#drop)"><g transform="translate(${x} ${y}) rotate(${turn}) scale(${size / 100}) translate(${-thing.width / 2} ${-thing.height / 2})">${drawing}</g></g>`,
      )
    },
    markup: (width = 600, height = 600) =>
      `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" font-family="Noto Sans SC" font-weight="900">${parts.join('')}</svg>`,
  }
}

/** How large a thing can be within a width and a height. */
export const fit = ({ width, height }: Shape, wide: number, high: number) =>
  100 * Math.min(wide / width, high / height)
