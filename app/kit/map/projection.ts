/** Degrees in GCJ-02, the system of Chinese maps. */
export interface Position {
  longitude: number
  latitude: number
}

export interface PickedPlace extends Position {
  name: string
  /** In full, from the province on. */
  address: string
}

/** What a map shows: the place in its middle, and how near it looks. Each step of `scale` doubles all lengths. */
export interface Camera extends Position {
  scale: number
}

export interface Size {
  width: number
  height: number
}

export interface Point {
  x: number
  y: number
}

export interface Region {
  southwest: Position
  northeast: Position
}

const MIN_SCALE = 3
const MAX_SCALE = 19
/** Where the flat map ends, so that it is a square. */
const MAX_LATITUDE = 85.0511

/** The width of the whole earth in px. */
export const earthWidth = (scale: number) => 256 * 2 ** scale

/** The earth as a square with sides of 1, its north-west corner at 0, 0. */
export function toPlane({ longitude, latitude }: Position): Point {
  const sine = Math.sin((latitude * Math.PI) / 180)
  return { x: longitude / 360 + 0.5, y: 0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI) }
}

export function fromPlane({ x, y }: Point): Position {
  return {
    longitude: (x - 0.5) * 360,
    latitude: (Math.atan(Math.sinh((0.5 - y) * 2 * Math.PI)) * 180) / Math.PI,
  }
}

/** The place under a point of the view, in px from its top left corner. */
export function positionAt(camera: Camera, size: Size, point: Point): Position {
  const width = earthWidth(camera.scale)
  const middle = toPlane(camera)
  return fromPlane({
    x: middle.x + (point.x - size.width / 2) / width,
    y: middle.y + (point.y - size.height / 2) / width,
  })
}

export function pointOf(camera: Camera, size: Size, position: Position): Point {
  const width = earthWidth(camera.scale)
  const middle = toPlane(camera)
  const { x, y } = toPlane(position)
  return { x: (x - middle.x) * width + size.width / 2, y: (y - middle.y) * width + size.height / 2 }
}

export function regionOf(camera: Camera, size: Size): Region {
  return {
    southwest: positionAt(camera, size, { x: 0, y: size.height }),
    northeast: positionAt(camera, size, { x: size.width, y: 0 }),
  }
}

const clamp = (value: number, low: number, high: number) => Math.min(high, Math.max(low, value))

export function withinBounds({ longitude, latitude, scale }: Camera): Camera {
  return {
    longitude: clamp(longitude, -180, 180),
    latitude: clamp(latitude, -MAX_LATITUDE, MAX_LATITUDE),
    scale: clamp(scale, MIN_SCALE, MAX_SCALE),
  }
}

/** The camera after the map was dragged: what lay under `from` lies under `to`. */
export function dragged(camera: Camera, size: Size, from: Point, to: Point, scale = camera.scale): Camera {
  const held = positionAt(camera, size, from)
  const next = withinBounds({ ...camera, scale })
  // The middle is as far from the held place as it is from the finger.
  const mirrored = { x: size.width - to.x, y: size.height - to.y }
  return withinBounds({ ...positionAt({ ...next, ...held }, size, mirrored), scale: next.scale })
}

const EARTH_RADIUS = 6_378_137

/** Metres between two places; exact enough within a city. */
export function distanceBetween(a: Position, b: Position) {
  const degree = (Math.PI / 180) * EARTH_RADIUS
  const narrowing = Math.cos(((a.latitude + b.latitude) / 2) * (Math.PI / 180))
  return Math.hypot((a.longitude - b.longitude) * narrowing, a.latitude - b.latitude) * degree
}
