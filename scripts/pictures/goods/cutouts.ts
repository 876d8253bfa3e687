import sharp from 'sharp'
import { emoji } from '../emoji'
import { own } from './drawings'

/** A drawing without any margin around it, so that it can be set right onto a table. */
export interface Shape {
  /** Reaches from 0, 0 to its width and height; the longer of both is 100. */
  markup: string
  width: number
  height: number
}

/** A thing with its average colour. */
export interface Cutout extends Shape {
  hue: number
  vividness: number
  brightness: number
}

const side = 256
const canvas = 400

const cutouts = new Map<string, Promise<Cutout>>()

/** An emoji, or a drawing of our own, turned by some degrees. */
export function cutOut(thing: string, turn = 0) {
  const name = `${thing} ${turn}`
  const known = cutouts.get(name)
  if (known) return known
  const cutout = cut(own[thing] ?? emoji(thing, side), turn)
  cutouts.set(name, cutout)
  return cutout
}

async function cut(drawing: string, turn: number): Promise<Cutout> {
  const margin = (canvas - side) / 2
  const turned = `<g transform="rotate(${turn} ${canvas / 2} ${canvas / 2}) translate(${margin} ${margin})">${drawing}</g>`
  const data = await sharp(
    Buffer.from(
      `<svg xmlns="http://www.w3.org/2000/svg" width="${canvas}" height="${canvas}">${turned}</svg>`,
    ),
  )
    .ensureAlpha()
    .raw()
    .toBuffer()

  let [left, top, right, bottom] = [canvas, canvas, 0, 0]
  const sum = [0, 0, 0]
  let count = 0
  for (let y = 0; y < canvas; y++)
    for (let x = 0; x < canvas; x++) {
      const at = (y * canvas + x) * 4
      if (data[at + 3]! < 100) continue
      left = Math.min(left, x)
      right = Math.max(right, x + 1)
      top = Math.min(top, y)
      bottom = Math.max(bottom, y + 1)
      count++
      for (const part of [0, 1, 2]) sum[part]! += data[at + part]!
    }
  const scale = 100 / Math.max(right - left, bottom - top)
  return {
    markup: `<g transform="scale(${scale}) translate(${-left} ${-top})">${turned}</g>`,
    width: (right - left) * scale,
    height: (bottom - top) * scale,
    ...colourOf(sum.map((part) => part / count / 255) as [number, number, number]),
  }
}

function colourOf([red, green, blue]: [number, number, number]) {
  const high = Math.max(red, green, blue)
  const span = high - Math.min(red, green, blue)
  const sector =
    high === red ? (green - blue) / span : high === green ? 2 + (blue - red) / span : 4 + (red - green) / span
  return { hue: span ? (sector * 60 + 360) % 360 : 0, vividness: high && span / high, brightness: high }
}
