import { createRequire } from 'node:module'

interface IconSet {
  icons: Record<string, { body: string; width?: number; height?: number }>
  width?: number
  height?: number
}

const require = createRequire(import.meta.url)

let drawn = 0

/** One icon of an Iconify set as an SVG element; single-coloured ones take the colour. */
export function icon(set: string, name: string, size: number, colour = '#fff') {
  const { icons, width = 24, height = 24 } = require(`@iconify-json/${set}/icons.json`) as IconSet
  const drawing = icons[name]
  if (!drawing) throw new Error(`${set} has no ${name}`)
  // Gradients are found by id in the whole document, so each copy gets its own.
  const copy = `e${++drawn}-`
  const body = drawing.body
    .replace(/\bid="/g, `id="${copy}`)
    .replace(/url\(#/g, `url(#${copy}`)
    .replace(/href="#/g, `href="#${copy}`)
  return `<svg width="${size}" height="${size}" color="${colour}" viewBox="0 0 ${drawing.width ?? width} ${drawing.height ?? height}">${body}</svg>`
}

export const emoji = (name: string, size: number) => icon('fluent-emoji', name, size)
