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
}

/** Draws markup of a fixed size and keeps it as a picture. */
export async function openStudio() {
  const browser = await chromium.launch({
    executablePath: process.env.CHROMIUM ?? '/usr/bin/chromium',
    args: [
      '--no-sandbox',
      '--use-angle=swiftshader',
      '--enable-unsafe-swiftshader',
      '--disable-gpu-watchdog',
    ],
  })
  const page = await browser.newPage()
  page.on('pageerror', (error) => console.error(error))

  async function draw({ file, markup, width, height, quality = 82 }: Picture) {
    await page.setViewportSize({ width, height })
    await page.setContent(`<style>body { margin: 0 } svg, img { display: block }</style>${markup}`)
    const picture = sharp(await page.screenshot({ omitBackground: true }))
    const path = resolve(root, file)
    mkdirSync(dirname(path), { recursive: true })
    if (file.endsWith('.jpg')) await picture.jpeg({ quality, mozjpeg: true }).toFile(path)
    else if (file.endsWith('.webp')) await picture.webp({ quality, effort: 6 }).toFile(path)
    else await picture.png({ palette: true, quality: 90, effort: 10 }).toFile(path)
  }
  return { draw, close: () => browser.close() }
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
