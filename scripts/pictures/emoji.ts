import { createRequire } from 'node:module'

type Drawing = { body: string; width?: number; height?: number }

const set = createRequire(import.meta.url)('@iconify-json/fluent-emoji/icons.json') as {
  icons: Record<string, Drawing>
  width: number
  height: number
}

let drawn = 0

/** One emoji as an SVG element of the given size. */
export function emoji(name: string, size: number) {
  const drawing = set.icons[name]
  if (!drawing) throw new Error(`No emoji is called ${name}`)
  // Gradients are found by id in the whole document, so each copy gets its own.
  const copy = `e${++drawn}-`
  const body = drawing.body
    .replace(/\bid="/g, `id="${copy}`)
    .replace(/url\(#/g, `url(#${copy}`)
    .replace(/href="#/g, `href="#${copy}`)
  return `<svg width="${size}" height="${size}" viewBox="0 0 ${drawing.width ?? set.width} ${drawing.height ?? set.height}">${body}</svg>`
}
