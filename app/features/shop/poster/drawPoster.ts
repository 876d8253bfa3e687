import { loadPicture } from '@/kit/loadPicture'
import { maker } from '@/settings'
import type { Summary } from '../summary'

/** Below the picture of the goods, which is a square as wide as the poster. */
const FOOT = 170
/** The sides of the QR code, and what is kept free for it beside the title. */
const CODE = 120
const BESIDE_CODE = 155
/** On a screen that is less sharp, others could not read the code in the saved picture. */
const LEAST_SHARPNESS = 3

const ink = '#333'
const faint = '#b8b8b8'

/** The lines of a title, two at most. `widthOf` measures a character. */
export function titleLines(title: string, widthOf: (character: string) => number, room: number) {
  const characters = [...title]
  const lines: string[] = []
  let start = 0
  let width = 0
  for (const [place, character] of characters.entries()) {
    width += widthOf(character)
    if (width <= room) continue
    if (lines.length) return [...lines, `${characters.slice(start, place - 5).join('')}...`]
    lines.push(characters.slice(start, place).join(''))
    start = place
    width = 0
  }
  return [...lines, characters.slice(start).join('')]
}

/** Draws a goods with its price and QR code, as wide as the screen. Rejects where a picture can't be loaded. */
export async function drawPoster({ title, picture, price }: Summary, code: string) {
  const pictures = await Promise.all([picture, code].map(loadPicture))
  const width = innerWidth
  const sharpness = Math.max(devicePixelRatio, LEAST_SHARPNESS)
  const canvas = document.createElement('canvas')
  canvas.width = width * sharpness
  canvas.height = (width + FOOT) * sharpness
  const context = canvas.getContext('2d')!
  context.scale(sharpness, sharpness)
  context.fillStyle = '#fff'
  context.fillRect(0, 0, width, width + FOOT)
  context.drawImage(pictures[0]!, 0, 0, width, width)
  context.drawImage(pictures[1]!, width - CODE - 10, width + 10, CODE, CODE)

  const { fontFamily } = getComputedStyle(document.body)
  function write(text: string, x: number, y: number, size: number, colour: string) {
    context.font = `${size}px ${fontFamily}`
    context.fillStyle = colour
    context.fillText(text, x, width + y)
  }
  context.font = `16px ${fontFamily}`
  const widthOf = (character: string) => context.measureText(character).width
  titleLines(title, widthOf, width - BESIDE_CODE).forEach((line, place) =>
    write(line, 10, 30 + place * 20, 16, ink),
  )
  if (price) {
    write(`￥${price.final}`, 10, 75, 16, '#e31d1a')
    write(`原价￥${price.former}`, 100, 75, 12, faint)
  }
  write(`${maker.shortName}推荐给你`, 10, 100, 16, ink)
  write('长按或扫描识别二维码', 10, 120, 14, faint)

  return new Promise<Blob>((resolve, reject) =>
    canvas.toBlob(
      (poster) => (poster ? resolve(poster) : reject(new Error("Can't export the poster"))),
      'image/jpeg',
      1,
    ),
  )
}
