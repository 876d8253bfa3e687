import { encodeQR } from 'qr'
import { loadPicture } from './loadPicture'

/** How many units of the code are free around it, as readers expect. */
const MARGIN = 4
/** The size of the squares in its corners. */
const SQUARE = 7
const UNIT = 20

/** Cuts the picture to a square with round corners and a white rim, and puts it into the middle. */
function drawIcon(context: CanvasRenderingContext2D, image: HTMLImageElement, iconsize: number) {
  const middle = context.canvas.width / 2
  const size = (context.canvas.width * iconsize) / 100
  const rim = size * 0.08
  context.fillStyle = '#fff'
  context.beginPath()
  context.roundRect(
    middle - size / 2 - rim,
    middle - size / 2 - rim,
    size + 2 * rim,
    size + 2 * rim,
    size / 5,
  )
  context.fill()
  context.beginPath()
  context.roundRect(middle - size / 2, middle - size / 2, size, size, size / 6)
  context.clip()
  const side = Math.min(image.width, image.height)
  const [left, top] = [(image.width - side) / 2, (image.height - side) / 2]
  context.drawImage(image, left, top, side, side, middle - size / 2, middle - size / 2, size, size)
}

/**
 * Draws a text as a QR code with a picture in its middle, `iconsize` percent wide; the address of the finished
 * picture is its content. Without the picture the code stands alone. `corner` is the colour of the three squares by
 * which readers find it.
 */
export async function drawCode(val: string, icon: string, iconsize = 20, corner = '#000') {
  // The strongest correction makes up for what the picture covers.
  const rows = encodeQR(val, 'raw', { ecc: 'high', border: MARGIN })
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = rows.length * UNIT
  const context = canvas.getContext('2d')!
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  const [first, last] = [MARGIN + SQUARE, rows.length - MARGIN - SQUARE]
  rows.forEach((row, y) =>
    row.forEach((dark, x) => {
      const inCorner = (x < first && (y < first || y >= last)) || (x >= last && y < first)
      context.fillStyle = inCorner ? corner : '#000'
      if (dark) context.fillRect(x * UNIT, y * UNIT, UNIT, UNIT)
    }),
  )
  const image = icon ? await loadPicture(icon).catch(() => undefined) : undefined
  if (image) drawIcon(context, image, iconsize)
  return canvas.toDataURL()
}
