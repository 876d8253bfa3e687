import chinaFile from '#contract/map/china.json?url'
import farFile from '@/static/map/far.json?url'
import type { Geometry, MultiLineString, Position as Coordinates } from 'geojson'
import { feature, mesh } from 'topojson-client'
import type {
  GeometryCollection,
  MultiLineString as TopologyLines,
  MultiPolygon as TopologyLand,
  Topology,
} from 'topojson-specification'
import { shallowReactive } from 'vue'
import { fetchFile } from '../cache'
import { toPlane, type Point } from './projection'

// The land, borders and names that the map view draws where it has no tiles. They come when first needed.

/** The unit of outlines. Far smaller ones would drown in the rounding of the canvas. */
export const OUTLINE_SCALE = 12
const UNITS = 256 * 2 ** OUTLINE_SCALE

/** An outline, counted from a corner of its own so that it stays sharp when near. */
export interface Shape {
  path: Path2D
  origin: Point
  /** On the plane, as the origin. */
  end: Point
}

export interface Label {
  text: string
  look: 'country' | 'capital' | 'city' | 'district'
  at: Point
}

interface Ground {
  land: Shape[]
  /** Land without an outline of its own, between China and its neighbours. */
  frontier?: Shape[]
  borders: { look: 'city' | 'province'; lines: Shape[] }[]
  labels: Label[]
}

interface AreaName {
  name: string
  center: [longitude: number, latitude: number]
}
type Named = GeometryCollection<AreaName>

const planePoint = ([longitude = 0, latitude = 0]: Coordinates) =>
  toPlane({ longitude, latitude: Math.max(-85, latitude) })

function shapeOf(lines: Coordinates[][]): Shape {
  const points = lines.map((line) => line.map(planePoint))
  const origin = { x: Infinity, y: Infinity }
  const end = { x: -Infinity, y: -Infinity }
  for (const { x, y } of points.flat()) {
    origin.x = Math.min(origin.x, x)
    origin.y = Math.min(origin.y, y)
    end.x = Math.max(end.x, x)
    end.y = Math.max(end.y, y)
  }
  const path = new Path2D()
  for (const line of points)
    line.forEach(({ x, y }, i) => {
      const at = [(x - origin.x) * UNITS, (y - origin.y) * UNITS] as const
      if (i) path.lineTo(...at)
      else path.moveTo(...at)
    })
  return { path, origin, end }
}

const linesOf = ({ coordinates }: MultiLineString) => coordinates.map((line) => shapeOf([line]))

function areaOf(geometry: Geometry) {
  if (geometry.type === 'Polygon') return [shapeOf(geometry.coordinates)]
  // Each part alone, so that a far island does not count as in view.
  return geometry.type === 'MultiPolygon' ? geometry.coordinates.map(shapeOf) : []
}

const landOf = (drawn: Topology, areas: Named) =>
  feature(drawn, areas).features.flatMap(({ geometry }) => areaOf(geometry))

const labelsOf = (areas: Named, look: (code: string) => Label['look']): Label[] =>
  areas.geometries
    .map(({ id, properties }) => ({ code: String(id), ...(properties as AreaName) }))
    .filter(({ name }) => name)
    .map(({ code, name, center }) => ({ text: name, look: look(code), at: planePoint(center) }))

type Far = Topology<{ provinces: Named; abroad: TopologyLand; names: Named; frontier: TopologyLines }>

function readFar(drawn: Far) {
  const { provinces, abroad, names, frontier } = drawn.objects
  const world: Ground = {
    land: areaOf(feature(drawn, abroad).geometry),
    frontier: linesOf(feature(drawn, frontier).geometry as MultiLineString),
    borders: [],
    labels: labelsOf(names, () => 'country'),
  }
  const china: Ground = {
    land: landOf(drawn, provinces),
    borders: [{ look: 'province', lines: linesOf(mesh(drawn, provinces, (a, b) => a !== b)) }],
    labels: labelsOf(provinces, () => 'capital'),
  }
  return { world, china }
}

function readChina(drawn: Topology<{ areas: Named }>): Ground {
  const { areas } = drawn.objects
  const provinceOf = ({ id }: { id?: string | number }) => String(id).slice(0, 2)
  const between = (same: boolean) =>
    linesOf(mesh(drawn, areas, (a, b) => a !== b && (provinceOf(a) === provinceOf(b)) === same))
  return {
    land: landOf(drawn, areas),
    borders: [
      { look: 'city', lines: between(true) },
      { look: 'province', lines: between(false) },
    ],
    labels: labelsOf(areas, (code) => (code.endsWith('00') ? 'city' : 'district')),
  }
}

async function fetchTopology(file: string) {
  const reply = await fetchFile(file)
  if (!reply.ok) throw new Error(`The ground of the map answered ${reply.status}`)
  return reply.json()
}

/** What has arrived so far: other countries, and China in two degrees of detail. */
export const ground = shallowReactive<{ world?: Ground; china?: Ground; chinaNear?: Ground }>({})

const sources = {
  far: async () => Object.assign(ground, readFar(await fetchTopology(farFile))),
  near: async () => (ground.chinaNear = readChina(await fetchTopology(chinaFile))),
}
const asked = new Set<keyof typeof sources>()

export function needGround(part: keyof typeof sources) {
  if (asked.has(part)) return
  asked.add(part)
  sources[part]().catch((error: unknown) => {
    // The next look at the map tries again.
    asked.delete(part)
    throw error
  })
}
