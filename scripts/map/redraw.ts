import type { Area, Point } from './areas'

/** Cells of a degree: each about 250 m wide. */
const FINE = 400
const WEST = 73
const SOUTH = 17
const WIDTH = 63 * FINE
const HEIGHT = 37 * FINE
/** Neighbours with no more than so many cells between them touch. */
const GAP = 2

/**
 * The source drew the borders of neighbours one by one, so that they don't meet. Painted into cells and traced
 * anew, a border is one line for both.
 */
export function redraw(areas: Area[]): Point[][][] {
  const cells = new Uint16Array(WIDTH * HEIGHT)
  areas.forEach((area, i) => paint(cells, area, i + 1))
  closeGaps(cells)
  return trace(cells, areas.length)
}

function paint(cells: Uint16Array, { rings }: Area, label: number) {
  const crossings = new Map<number, number[]>()
  for (const ring of rings)
    ring.forEach(([x1, y1], i) => {
      const [x2, y2] = ring[(i + 1) % ring.length]!
      const [a, b] = [(y1 - SOUTH) * FINE - 0.5, (y2 - SOUTH) * FINE - 0.5]
      for (let row = Math.ceil(Math.min(a, b)); row < Math.max(a, b); row++) {
        const x = (x1 + ((x2 - x1) * (row - a)) / (b - a) - WEST) * FINE - 0.5
        crossings.set(row, [...(crossings.get(row) ?? []), x])
      }
    })
  for (const [row, places] of crossings) {
    if (row < 0 || row >= HEIGHT) continue
    places.sort((a, b) => a - b)
    for (let i = 0; i + 1 < places.length; i += 2)
      cells.fill(label, row * WIDTH + Math.ceil(places[i]!), row * WIDTH + Math.ceil(places[i + 1]!))
  }
}

function closeGaps(cells: Uint16Array) {
  for (const step of [1, WIDTH])
    for (let i = step; i < cells.length; i++) {
      if (cells[i] || !cells[i - step]) continue
      let width = 1
      while (width <= GAP && !cells[i + width * step]) width++
      if (width <= GAP) for (let k = 0; k < width; k++) cells[i + k * step] = cells[i - step]!
    }
}

/** Walks around each area along the edges of its cells. */
function trace(cells: Uint16Array, count: number): Point[][][] {
  const stride = WIDTH + 1
  const edges = Array.from({ length: count + 1 }, () => new Map<number, number[]>())
  const add = (label: number, from: number, to: number) => {
    const known = edges[label]!.get(from)
    if (known) known.push(to)
    else edges[label]!.set(from, [to])
  }
  for (let y = 1; y < HEIGHT; y++)
    for (let x = 1; x < WIDTH; x++) {
      const here = cells[y * WIDTH + x]!
      const west = cells[y * WIDTH + x - 1]!
      const south = cells[(y - 1) * WIDTH + x]!
      const corner = y * stride + x
      if (here !== west) {
        add(west, corner, corner + stride)
        add(here, corner + stride, corner)
      }
      if (here !== south) {
        add(here, corner, corner + 1)
        add(south, corner + 1, corner)
      }
    }

  const pointAt = (corner: number): Point => [
    WEST + (corner % stride) / FINE,
    SOUTH + Math.floor(corner / stride) / FINE,
  ]
  return edges.slice(1).map((next) => {
    const rings: Point[][] = []
    for (const start of next.keys())
      while (next.get(start)!.length) {
        const ring = [start]
        do ring.push(next.get(ring.at(-1)!)!.pop()!)
        while (ring.at(-1) !== start)
        rings.push(ring.map(pointAt))
      }
    return rings
  })
}

/** Takes the steps of the cells out of a line. Its ends stay where other lines meet it. */
export function smooth(line: Point[]): Point[] {
  const last = line.length - 1
  const closed = String(line[0]) === String(line[last])
  if (closed && last < 12) return line
  return line.map((_, i) => {
    const reach = closed ? 4 : Math.min(4, i, last - i)
    const near = Array.from({ length: 2 * reach + 1 }, (_, k) => {
      const place = i + k - reach
      return line[closed ? (place + last) % last : place]!
    })
    const middle = (axis: 0 | 1) => near.reduce((sum, point) => sum + point[axis], 0) / near.length
    return [middle(0), middle(1)]
  })
}
