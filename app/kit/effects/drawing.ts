import type { Color, Frame, Matrix, Movie, Shape } from './format'

/** Prepares a canvas for a movie; the answer draws one of its frames. */
export async function createDrawing(canvas: HTMLCanvasElement, { params, images, sprites }: Movie) {
  const used = new Set(sprites.map(({ imageKey }) => imageKey))
  const decode = async ({ key, value }: Movie['images'][number]) =>
    [key, await createImageBitmap(new Blob([value]))] as const
  const pictures = new Map(await Promise.all(images.filter(({ key }) => used.has(key)).map(decode)))

  const context = canvas.getContext('2d')!
  const sharpness = Math.min(devicePixelRatio, 2)
  canvas.width = canvas.clientWidth * sharpness
  canvas.height = canvas.clientHeight * sharpness
  const { width, height } = params
  const scale = Math.min(canvas.width / width, canvas.height / height)
  const left = (canvas.width - width * scale) / 2
  const top = (canvas.height - height * scale) / 2

  return (index: number) => {
    context.resetTransform()
    context.clearRect(0, 0, canvas.width, canvas.height)
    for (const { imageKey, frames } of sprites) {
      const frame = frames[index]
      if (!frame?.alpha) continue
      context.setTransform(scale, 0, 0, scale, left, top)
      context.save()
      drawFrame(context, frame, pictures.get(imageKey))
      for (const shape of shapesAt(frames, index)) drawShape(context, shape)
      context.restore()
    }
  }
}

function transform(context: CanvasRenderingContext2D, matrix: Matrix | undefined) {
  if (matrix) context.transform(matrix.a, matrix.b, matrix.c, matrix.d, matrix.tx, matrix.ty)
}

function drawFrame(context: CanvasRenderingContext2D, frame: Frame, picture: ImageBitmap | undefined) {
  context.globalAlpha = frame.alpha
  transform(context, frame.transform)
  if (frame.clipPath) context.clip(new Path2D(frame.clipPath))
  if (!picture) return
  const { x, y, width, height } = frame.layout ?? { x: 0, y: 0, width: picture.width, height: picture.height }
  context.drawImage(picture, x, y, width, height)
}

const KEEP = 3

/** A frame may keep the shapes of an earlier one. */
function shapesAt(frames: Frame[], index: number): Shape[] {
  while (frames[index]?.shapes[0]?.type === KEEP) index--
  return frames[index]?.shapes ?? []
}

function outline({ path, rect, ellipse }: Shape) {
  const shape = new Path2D(path?.d)
  if (rect) shape.roundRect(rect.x, rect.y, rect.width, rect.height, rect.cornerRadius)
  if (ellipse) shape.ellipse(ellipse.x, ellipse.y, ellipse.radiusX, ellipse.radiusY, 0, 0, 2 * Math.PI)
  return shape
}

const css = ({ r, g, b, a }: Color) => `rgb(${r * 255} ${g * 255} ${b * 255} / ${a})`
const caps = ['butt', 'round', 'square'] as const
const joins = ['miter', 'round', 'bevel'] as const

function drawShape(context: CanvasRenderingContext2D, shape: Shape) {
  const { styles } = shape
  if (!styles) return
  const drawn = outline(shape)
  context.save()
  transform(context, shape.transform)
  if (styles.fill) {
    context.fillStyle = css(styles.fill)
    context.fill(drawn)
  }
  if (styles.stroke && styles.strokeWidth) {
    context.strokeStyle = css(styles.stroke)
    context.lineWidth = styles.strokeWidth
    context.lineCap = caps[styles.lineCap] ?? 'butt'
    context.lineJoin = joins[styles.lineJoin] ?? 'miter'
    if (styles.miterLimit) context.miterLimit = styles.miterLimit
    if (styles.dash) context.setLineDash([styles.dash, styles.gap])
    context.lineDashOffset = styles.dashOffset
    context.stroke(drawn)
  }
  context.restore()
}
