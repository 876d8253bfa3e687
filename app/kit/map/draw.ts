import { ground, needGround, OUTLINE_SCALE, type Label, type Shape } from './ground'
import { landmarksBetween } from './landmarks'
import { earthWidth, toPlane, type Camera, type Point, type Size } from './projection'

const colours = {
  water: '#b4d9f0',
  land: '#f3f1ea',
  grid: '#fff',
  halo: 'rgb(255 255 255 / 85%)',
}

const borders = {
  city: { colour: '#d3cabc', width: 1 },
  province: { colour: '#bcb0c6', width: 1.2 },
}

/** From here on the finer outlines of China are worth their size. */
const NEAR = 7

/** From which scale to which a name is shown, and how. The first ones keep their place against later ones. */
const names: Record<Label['look'] | 'landmark', { from: number; to: number; font: string; colour: string }> =
  {
    country: { from: 0, to: 6, font: '500 13px', colour: '#8b7f97' },
    capital: { from: 3, to: 10, font: '500 12px', colour: '#4b5262' },
    city: { from: NEAR, to: 11.5, font: '500 13px', colour: '#4b5262' },
    district: { from: 9.2, to: 13.5, font: '12px', colour: '#7d8392' },
    landmark: { from: 10, to: 30, font: '12px', colour: '#4b5262' },
  }

const kinds: Record<string, string> = {
  景点: '#e2704a',
  街区: '#e2704a',
  购物: '#e8963a',
  美食: '#e8963a',
  公园: '#3fa66b',
  体育: '#3fa66b',
  学校: '#5b7fd6',
  文化: '#9a6bd0',
  交通: '#3b8fd4',
}

/** Draws coasts, borders and names, as far as they have arrived, and asks for what is missing. */
export function drawGround(canvas: CanvasRenderingContext2D, camera: Camera, size: Size) {
  const { scale } = camera
  const width = earthWidth(scale)
  const middle = toPlane(camera)
  const from = { x: middle.x - size.width / 2 / width, y: middle.y - size.height / 2 / width }
  const to = { x: middle.x + size.width / 2 / width, y: middle.y + size.height / 2 / width }
  const zoom = 2 ** (scale - OUTLINE_SCALE)

  const inView = ({ origin, end }: Shape) =>
    origin.x < to.x && end.x > from.x && origin.y < to.y && end.y > from.y

  function onOutline(shape: Shape, draw: (path: Path2D) => void) {
    if (!inView(shape)) return
    canvas.save()
    canvas.translate((shape.origin.x - from.x) * width, (shape.origin.y - from.y) * width)
    canvas.scale(zoom, zoom)
    draw(shape.path)
    canvas.restore()
  }
  function stroke(shapes: Shape[], colour: string, thickness: number) {
    canvas.strokeStyle = colour
    canvas.lineWidth = thickness / zoom
    for (const shape of shapes) onOutline(shape, (path) => canvas.stroke(path))
  }

  needGround('far')
  if (scale >= NEAR) needGround('near')
  const china = (scale >= NEAR && ground.chinaNear) || ground.china
  const drawn = [china, ground.world].filter((part) => part !== undefined)

  canvas.clearRect(0, 0, size.width, size.height)
  canvas.lineJoin = 'round'
  canvas.fillStyle = colours.land
  for (const { land, frontier = [] } of drawn) {
    for (const shape of land) onOutline(shape, (path) => canvas.fill(path))
    stroke(frontier, colours.land, width / 1500)
  }
  // The grid covers land only, and the water what is left.
  canvas.globalCompositeOperation = 'source-atop'
  drawGrid(canvas, from, size, width, scale)
  canvas.globalCompositeOperation = 'destination-over'
  // Until the coasts are there, nobody is shown at sea.
  canvas.fillStyle = ground.world ? colours.water : colours.land
  canvas.fillRect(0, 0, size.width, size.height)
  canvas.globalCompositeOperation = 'source-over'
  for (const { borders: all } of drawn)
    for (const { look, lines } of all) stroke(lines, borders[look].colour, borders[look].width)

  const writer = makeWriter(canvas, size)
  const place = ({ x, y }: Point) => ({ x: (x - from.x) * width, y: (y - from.y) * width })
  if (scale >= names.landmark.from)
    for (const { name, kind, at } of landmarksBetween(from, to))
      writer.write(name, place(at), names.landmark, kinds[kind] ?? names.landmark.colour)
  for (const { labels } of drawn)
    for (const { text, look, at } of labels) {
      const style = names[look]
      if (scale < style.from || scale > style.to) continue
      writer.write(text, place(at), style, look === 'capital' ? style.colour : undefined)
    }
}

/** The smallest block between two lines, in px. */
const BLOCK = 24

/** Lines in the place of streets. The wider their blocks have grown, the broader they are. */
function drawGrid(canvas: CanvasRenderingContext2D, from: Point, size: Size, width: number, scale: number) {
  canvas.globalAlpha = Math.min(1, Math.max(0, (scale - 10) / 2))
  canvas.strokeStyle = colours.grid
  const finest = Math.floor(Math.log2(width / BLOCK))
  for (let lines = finest; lines > finest - 5; lines--) {
    const step = width / 2 ** lines
    canvas.lineWidth = Math.min(5, Math.log2(step / BLOCK))
    canvas.beginPath()
    for (let x = -((from.x * width) % step); x < size.width; x += step) {
      canvas.moveTo(x, 0)
      canvas.lineTo(x, size.height)
    }
    for (let y = -((from.y * width) % step); y < size.height; y += step) {
      canvas.moveTo(0, y)
      canvas.lineTo(size.width, y)
    }
    canvas.stroke()
  }
  canvas.globalAlpha = 1
}

/** Writes names, but none over another. */
function makeWriter(canvas: CanvasRenderingContext2D, size: Size) {
  const taken: [left: number, top: number, right: number, bottom: number][] = []
  canvas.textBaseline = 'middle'
  canvas.strokeStyle = colours.halo
  canvas.lineWidth = 3
  const { fontFamily } = getComputedStyle(canvas.canvas)

  function write(text: string, { x, y }: Point, style: { font: string; colour: string }, dot?: string) {
    if (x < -60 || y < -20 || x > size.width + 60 || y > size.height + 20) return
    canvas.font = `${style.font} ${fontFamily}`
    const length = canvas.measureText(text).width
    const left = dot ? x + 7 : x - length / 2
    const box = [dot ? x - 5 : left, y - 9, left + length, y + 9] as const
    if (taken.some(([l, t, r, b]) => box[0] < r + 6 && box[2] > l - 6 && box[1] < b && box[3] > t)) return
    taken.push([...box])
    if (dot) {
      canvas.fillStyle = dot
      canvas.beginPath()
      canvas.arc(x, y, 3, 0, 2 * Math.PI)
      canvas.fill()
    }
    canvas.strokeText(text, left, y)
    canvas.fillStyle = style.colour
    canvas.fillText(text, left, y)
  }
  return { write }
}
