import { mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { areaList } from '@vant/area-data'
import type { Feature, MultiPolygon, Point as GeoPoint, Polygon, Position as Coordinates } from 'geojson'
import { feature, merge, mesh, quantize } from 'topojson-client'
import { topology } from 'topojson-server'
import { filter, filterWeight, presimplify, simplify } from 'topojson-simplify'
import type { GeometryCollection, Topology } from 'topojson-specification'
import { readAreas, type Point } from './areas'
import { countryNames } from './countries'
import { redraw, smooth } from './redraw'

// Draws what lies under the map view: far.json for whole countries, china.json for a closer look.

interface Named {
  name: string
  center: Point
  province?: string
}
type Shapes<Name extends string> = Topology<Record<Name, GeometryCollection<Named>>>

const root = resolve(import.meta.dirname, '../..')

const provinceOf = (code: string | number | undefined) => String(code).slice(0, 2)

function write(file: string, drawn: Topology, steps: number) {
  // A whole number of steps a degree keeps the file small.
  const transform = { scale: [1 / steps, 1 / steps], translate: [0, 0] }
  const text = JSON.stringify(quantize(drawn as never, transform as never))
  mkdirSync(resolve(root, file, '..'), { recursive: true })
  writeFileSync(resolve(root, file), `${text}\n`)
  console.log(file, Math.round(text.length / 1000), 'kB')
}

/** Leaves out points and islands that make no difference, in square degrees. */
function thin<T extends Topology>(drawn: T, point: number, island: number): T {
  const weighed = presimplify(drawn as never)
  return filter(simplify(weighed, point), filterWeight(weighed, island)) as never
}

function collect(features: Feature<Polygon | MultiPolygon | GeoPoint, Named>[]) {
  return { type: 'FeatureCollection' as const, features }
}

function drawChina() {
  const areas = readAreas()
  const rings = redraw(areas)
  const features = areas.map(({ code, name, center }, i) => ({
    type: 'Feature' as const,
    id: code,
    properties: { name, center, province: areaList.province_list[`${provinceOf(code)}0000`] },
    geometry: { type: 'MultiPolygon' as const, coordinates: rings[i]!.map((ring) => [ring]) },
  }))
  const drawn = topology({ areas: collect(features) }) as Shapes<'areas'>
  return { ...drawn, arcs: drawn.arcs.map((arc) => smooth(arc as Point[])) }
}

const china = drawChina()
write('contract/map/china.json', thin(china, 3e-5, 2e-5), 640)

/** The middle of the largest part. */
function centerOf({ coordinates }: MultiPolygon): Point {
  const rings = coordinates.map(([ring]) => ring!)
  const boxes = rings.map((ring) => {
    const [x, y] = [0, 1].map((axis) => ring.map((point) => point[axis]!))
    return [Math.min(...x!), Math.min(...y!), Math.max(...x!), Math.max(...y!)] as const
  })
  const size = ([west, south, east, north]: (typeof boxes)[number]) => (east - west) * (north - south)
  const [west, south, east, north] = boxes.reduce((a, b) => (size(b) > size(a) ? b : a))
  return [Math.round(west + east) / 2, Math.round(south + north) / 2]
}

const shortName = (name: string) => name.replace(/(市|特别行政区)$/, '')
const provinces = Object.entries(areaList.province_list).map(([code, name]) => {
  const parts = china.objects.areas.geometries.filter((area) => provinceOf(area.id) === provinceOf(code))
  const named = (code: string) => parts.find((area) => area.id === code)?.properties as Named | undefined
  const capital = named(`${provinceOf(code)}0100`)
  // A city that is a province has districts in place of a capital.
  const heart = named('500103') ?? (parts[0]!.properties as Named)
  return {
    type: 'Feature' as const,
    id: code,
    properties: { name: shortName(capital?.name ?? name), center: (capital ?? heart).center },
    geometry: merge(china, parts as never),
  }
})

const world = JSON.parse(
  readFileSync(resolve(import.meta.dirname, 'node_modules/world-atlas/countries-50m.json'), 'utf8'),
) as Shapes<'countries'>
const { countries } = world.objects
const inChina = ({ id }: { id?: string | number }) => ['156', '158', '344', '446'].includes(String(id))

/** Lets an outline go on beyond the 180th meridian instead of leaping back around the earth. */
function unroll(ring: Coordinates[]): Coordinates[] {
  let turns = 0
  const unrolled = ring.map(([x, y], i) => {
    const leap = i ? x! - ring[i - 1]![0]! : 0
    if (Math.abs(leap) > 180) turns -= Math.sign(leap)
    return [x! + turns * 360, y!]
  })
  if (!turns) return unrolled
  // Antarctica goes all around, and on to the pole.
  const [from, to] = [unrolled[0]![0]!, unrolled.at(-1)![0]!]
  return [...unrolled, [to, -85], [from, -85], unrolled[0]!]
}

const abroad = countries.geometries
  .filter((country) => !inChina(country))
  .map((country) => {
    const { type, coordinates } = (feature(world, country) as Feature<Polygon | MultiPolygon>).geometry
    const polygons = type === 'Polygon' ? [coordinates] : coordinates
    const geometry = {
      type: 'MultiPolygon' as const,
      coordinates: polygons.map((rings) => rings.map(unroll)),
    }
    const name = countryNames[String(country.id)] ?? ''
    return {
      type: 'Feature' as const,
      id: country.id,
      properties: { name, center: centerOf(geometry) },
      geometry,
    }
  })

/** Other countries are one land with names on it: where their borders run is disputed. */
const outlines = topology({ countries: collect(abroad) }) as Shapes<'countries'>
const land = merge(outlines, outlines.objects.countries.geometries as never)
const names = abroad
  .filter(({ properties }) => properties.name)
  .map((country) => ({
    ...country,
    geometry: { type: 'Point' as const, coordinates: country.properties.center },
  }))

const far = topology({
  provinces: collect(provinces),
  abroad: land,
  names: collect(names),
  // Where land meets land, the two sources leave gaps. The map view fills them along this line.
  frontier: mesh(world, countries as never, (a, b) => a !== b && inChina(a as never) !== inChina(b as never)),
}) as Topology
write('app/static/map/far.json', thin(far, 6e-3, 5e-2), 100)
