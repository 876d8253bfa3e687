import { mkdirSync } from 'node:fs'
import { dirname, resolve } from 'node:path'
import { chromium } from 'playwright-core'
import sharp from 'sharp'

const root = resolve(import.meta.dirname, '../..')

export interface Picture {
  /** Where it is kept; its ending names the format. */
  file: string
  markup: string
  width: number
  height: number
  quality?: number
  /** A moving picture: the markup draws this many moments of its loop, one below the other. */
  frames?: number
}

const frameTime = 80

/** Landscapes are painted with WebGL. Without it, everything else is drawn several times as fast. */
const webGl = ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--disable-gpu-watchdog']

/** Draws markup of a fixed size and keeps it as a picture. */
export async function openStudio({ withWebGl = true } = {}) {
  const browser = await chromium.launch({
    executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium',
    args: ['--no-sandbox', ...(withWebGl ? webGl : ['--disable-gpu'])],
  })
  const page = await browser.newPage()
  page.on('pageerror', (error) => console.error(error))

  async function draw({ file, markup, width, height, quality = 82, frames = 1 }: Picture) {
    await page.setViewportSize({ width, height: height * frames })
    await page.setContent(`<style>body { margin: 0 } svg, img { display: block }</style>${markup}`)
    const sheet = sharp(await page.screenshot({ omitBackground: true, timeout: 120_000 })).ensureAlpha()
    const picture = frames > 1 ? await inMotion(sheet, height) : sheet
    const path = resolve(root, file)
    mkdirSync(dirname(path), { recursive: true })
    if (file.endsWith('.jpg'))
      await picture.flatten({ background: '#fff' }).jpeg({ quality, mozjpeg: true }).toFile(path)
    else if (file.endsWith('.webp'))
      await picture
        .webp({
          quality,
          effort: 6,
          alphaQuality: frames > 1 ? 60 : 100,
          delay: Array(frames).fill(frameTime),
        })
        .toFile(path)
    else if (file.endsWith('.gif')) await picture.gif({ delay: Array(frames).fill(frameTime) }).toFile(path)
    else await picture.png({ palette: true, quality: 90, effort: 10 }).toFile(path)
  }
  return { draw, close: () => browser.close() }
}

async function inMotion(sheet: sharp.Sharp, pageHeight: number) {
  const { data, info } = await sheet.raw().toBuffer({ resolveWithObject: true })
  return sharp(data, { raw: { width: info.width, height: info.height, channels: 4, pageHeight } })
}

/** The same numbers on every run, so that a picture only changes when its drawing does. */
export function dice(seed: number) {
  let state = seed * 2654435761
  const next = () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state)
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
  return {
    between: (low: number, high: number) => low + next() * (high - low),
    pick: <T>(list: readonly T[]) => list[Math.floor(next() * list.length)]!,
  }
}
