import { mapTiles } from '@/settings'
import { shallowReactive } from 'vue'
import { earthWidth, toPlane, type Camera, type Size } from './projection'

const KEPT = 200
const tiles = shallowReactive(new Map<string, HTMLImageElement>())
const asked = new Map<string, HTMLImageElement>()

function tile(z: number, x: number, y: number) {
  const address = mapTiles.replace('{z}', String(z)).replace('{x}', String(x)).replace('{y}', String(y))
  if (!asked.has(address)) {
    const picture = new Image()
    picture.onload = () => tiles.set(address, picture)
    picture.src = address
    asked.set(address, picture)
    for (const [oldest] of asked) {
      if (asked.size <= KEPT) break
      asked.delete(oldest)
      tiles.delete(oldest)
    }
  }
  return tiles.get(address)
}

/** Draws the map of a tile service, as far as its pictures have arrived. */
export function drawTiles(canvas: CanvasRenderingContext2D, camera: Camera, size: Size) {
  const z = Math.round(camera.scale)
  const count = 2 ** z
  const side = earthWidth(camera.scale) / count
  const middle = toPlane(camera)
  const left = middle.x * count * side - size.width / 2
  const top = middle.y * count * side - size.height / 2
  canvas.fillStyle = '#eceae4'
  canvas.fillRect(0, 0, size.width, size.height)
  for (let x = Math.max(0, Math.floor(left / side)); x < Math.min(count, (left + size.width) / side); x++)
    for (let y = Math.max(0, Math.floor(top / side)); y < Math.min(count, (top + size.height) / side); y++) {
      const picture = tile(z, x, y)
      if (picture) canvas.drawImage(picture, x * side - left, y * side - top, side, side)
    }
}
