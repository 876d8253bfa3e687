import { writeFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { deflateSync } from 'node:zlib'
import { PbfWriter } from 'pbf'
import sharp from 'sharp'
import { type Message, movie } from '../../../app/kit/effects/format'
import { emoji } from '../emoji'

/** All animations are as tall as a phone's window. */
export const stage = { width: 750, height: 1624 }
const fps = 30

/** Where something stands at a moment: its middle on the stage, its size, and its turn in radians. */
export interface Pose {
  x: number
  y: number
  scale?: number
  /** The width against the height. */
  stretch?: number
  turn?: number
  alpha?: number
}

export interface Actor {
  /** An emoji, or else a shape around the point 0, 0. */
  look: { emoji: string; size: number } | { d: string; color: string }
  /** By the time from 0 to 1. Without a pose it is away. */
  pose: (time: number) => Pose | undefined
}

/** Shorter numbers pack better, and nobody sees a quarter of a pixel. */
const short = (value: number, parts = 4) => Math.round(value * parts) / parts

function transform({ x, y, scale = 1, stretch = 1, turn = 0 }: Pose, middle: number) {
  const [a, b] = [Math.cos(turn) * scale * stretch, Math.sin(turn) * scale * stretch]
  const [c, d] = [-Math.sin(turn) * scale, Math.cos(turn) * scale]
  return {
    a: short(a, 256),
    b: short(b, 256),
    c: short(c, 256),
    d: short(d, 256),
    tx: short(x - (a + c) * middle),
    ty: short(y - (b + d) * middle),
  }
}

function fill(color: string) {
  const [r = 0, g = 0, b = 0] = color.match(/\w\w/g)!.map((part) => parseInt(part, 16) / 255)
  return { r, g, b, a: 1 }
}

function sprite({ look, pose }: Actor, frames: number) {
  const size = 'size' in look ? look.size : 0
  const layout = size ? { width: size, height: size } : undefined
  const drawn = 'd' in look && { type: 0, path: { d: look.d }, styles: { fill: fill(look.color) } }
  return {
    imageKey: 'emoji' in look ? look.emoji : 'shape',
    frames: Array.from({ length: frames }, (_, frame) => {
      const now = pose(frame / frames)
      // The first frame holds the shape, the others keep it.
      const shapes = drawn ? [frame ? { type: 3 } : drawn] : []
      if (!now) return { shapes }
      return { alpha: short(now.alpha ?? 1, 64), layout, transform: transform(now, size / 2), shapes }
    }),
  }
}

async function draw(name: string, size: number) {
  const markup = emoji(name, size * 3).replace(
    '<svg ',
    '<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" ',
  )
  return sharp(Buffer.from(markup)).resize(size).png({ palette: true, quality: 85, effort: 10 }).toBuffer()
}

type Values = Record<string, unknown>

function write(message: Message) {
  return (values: Values, pbf: PbfWriter) => {
    for (const [name, [number, holds]] of Object.entries(message)) {
      const value = values[name]
      // Zeros and empty texts are what a reader assumes.
      if (!value) continue
      if (holds === 'float') pbf.writeFloatField(number, value as number)
      else if (holds === 'int') pbf.writeVarintField(number, value as number)
      else if (holds === 'text') pbf.writeStringField(number, value as string)
      else if (holds === 'bytes') pbf.writeBytesField(number, value as Uint8Array)
      else if (Array.isArray(value))
        for (const row of value as Values[]) pbf.writeMessage(number, write((holds as [Message])[0]), row)
      else pbf.writeMessage(number, write(holds as Message), value as Values)
    }
  }
}

/** Writes an animation that the app's player and others read. Later actors stand before earlier ones. */
export async function keepAnimation(name: string, seconds: number, actors: Actor[]) {
  const frames = Math.round(seconds * fps)
  const sizes = new Map<string, number>()
  for (const { look } of actors)
    if ('emoji' in look) sizes.set(look.emoji, Math.max(look.size, sizes.get(look.emoji) ?? 0))

  const pbf = new PbfWriter()
  const images = await Promise.all(
    [...sizes].map(async ([key, size]) => ({ key, value: await draw(key, size) })),
  )
  const sprites = actors.map((actor) => sprite(actor, frames))
  write(movie)({ version: '2.0', params: { ...stage, fps, frames }, images, sprites }, pbf)

  const file = deflateSync(pbf.finish(), { level: 9 })
  writeFileSync(resolve(import.meta.dirname, `../../../server/assets/gifts/${name}.svga`), file)
  console.log(`${name}.svga ${Math.round(file.length / 1024)} kB`)
}
