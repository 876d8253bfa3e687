import { readFileSync } from 'node:fs'
import type { Feature, MultiPolygon, Position } from 'geojson'
import { Hono } from 'hono'
import { feature } from 'topojson-client'
import type { GeometryCollection, Topology } from 'topojson-specification'
import type { KnownPlace, PlaceList, ReverseGeocode } from '#contract/places'
import { Refusal } from '../answer'
import { placeTable } from './placeTable'

/** Stands in for the web service of a map provider. */
export function mapService() {
  return new Hono()
    .get('/v3/geocode/regeo', (c) =>
      c.json<ReverseGeocode>({ regeocode: reverseGeocode(readPoint(c.req.query('location'))) }),
    )
    .get('/v3/place/text', (c) => {
      const found = searchPlaces(c.req.query('keywords') ?? '', readPoint(c.req.query('location')))
      return c.json<PlaceList>({ places: found.slice(0, 30) })
    })
    .get('/v3/place/polygon', (c) => {
      const [a, b] = (c.req.query('polygon') ?? '').split('|').map(readPoint)
      if (!a || !b) throw new Refusal('坐标有误')
      const between = (value: number, one: number, other: number) =>
        value >= Math.min(one, other) && value < Math.max(one, other)
      return c.json<PlaceList>({
        places: places.filter(
          ({ longitude, latitude }) => between(longitude, a[0], b[0]) && between(latitude, a[1], b[1]),
        ),
      })
    })
}

type Point = [longitude: number, latitude: number]

function readPoint(text = ''): Point {
  const [longitude, latitude] = text.split(',').map(Number)
  if (longitude === undefined || latitude === undefined || !Number.isFinite(longitude + latitude))
    throw new Refusal('坐标有误')
  return [longitude, latitude]
}

export const places: KnownPlace[] = Object.entries(placeTable).flatMap(([head, rows]) => {
  const [province = '', city = '', city_code = ''] = head.split(' ')
  return rows
    .trim()
    .split('\n')
    .map((row) => {
      const [district = '', name = '', kind = '', street = '', point = ''] = row.trim().split(' ')
      const [longitude, latitude] = readPoint(point)
      const [, road = street, street_number = ''] = street.match(/^(.*?)(\d.*)$/) ?? []
      return {
        name,
        kind,
        longitude,
        latitude,
        address: (province === city ? '' : province) + city + district + street,
        parts: { province, city, city_code, district, street: road, street_number, place_name: name },
      }
    })
})

/** Metres; good enough within a city. */
function distance([x, y]: Point, { longitude, latitude }: KnownPlace) {
  const degree = 111_320
  return Math.hypot((longitude - x) * degree * Math.cos((y * Math.PI) / 180), (latitude - y) * degree)
}

const nearestFirst = (point: Point, some: KnownPlace[]) =>
  some.toSorted((a, b) => distance(point, a) - distance(point, b))

function searchPlaces(keywords: string, point: Point) {
  // Each word is looked for in all places. Nobody types more of them.
  const words = keywords.slice(0, 50).split(/\s+/).filter(Boolean)
  if (!words.length) return []
  const matches = places.filter(({ name, kind, address }) =>
    words.every((word) => `${name} ${kind} ${address}`.toLowerCase().includes(word.toLowerCase())),
  )
  return nearestFirst(point, matches)
}

type Area = Feature<MultiPolygon, { name: string; province: string }>
let areas: Area[] | undefined

/** The cities of China, and the districts of those that are provinces of their own. */
function readAreas() {
  const file = new URL('../../contract/map/china.json', import.meta.url)
  const china = JSON.parse(readFileSync(file, 'utf8')) as Topology<{ areas: GeometryCollection }>
  return feature(china, china.objects.areas).features as Area[]
}

/** Whether a line from the point eastwards crosses the border an odd number of times. */
function holds({ geometry }: Area, [x, y]: Point) {
  const crossed = ([x1, y1]: Position, [x2, y2]: Position) =>
    y1! > y !== y2! > y && x < x1! + ((x2! - x1!) * (y - y1!)) / (y2! - y1!)
  const crossings = geometry.coordinates
    .flat()
    .map((ring) => ring.filter((end, i) => i > 0 && crossed(ring[i - 1]!, end)).length)
  return crossings.reduce((sum, count) => sum + count, 0) % 2 === 1
}

/** The city, and where the map knows it the district, that a point lies in. */
export function areaAt(point: Point) {
  areas ??= readAreas()
  const area = areas.find((area) => holds(area, point))
  if (!area) return undefined
  const { name, province } = area.properties
  const code = String(area.id)
  return /省|自治区/.test(province)
    ? { province, city: name, city_code: code, district: '' }
    : { province, city: province, city_code: `${code.slice(0, 2)}0000`, district: name }
}

// How many metres from a known place a point still shares its address, its street, its district.
const AT_PLACE = 60
const SAME_STREET = 400
const SAME_DISTRICT = 6000

function reverseGeocode(point: Point): ReverseGeocode['regeocode'] {
  const around = nearestFirst(point, places).filter((place) => distance(point, place) < SAME_DISTRICT)
  const [nearest] = around
  if (nearest && distance(point, nearest) < AT_PLACE)
    return { formatted_address: nearest.address, parts: nearest.parts, places: around }

  const { province, city, city_code, ...area } = areaAt(point) ?? nowhere
  const neighbour = around.find(({ parts }) => parts.city === city)
  const district = area.district || (neighbour?.parts.district ?? '')
  const street = neighbour && distance(point, neighbour) < SAME_STREET ? neighbour.parts.street : ''
  return {
    formatted_address: (province === city ? '' : province) + city + district + street,
    parts: { province, city, city_code, district, street, street_number: '', place_name: '' },
    places: around,
  }
}

const nowhere = { province: '', city: '', city_code: '', district: '' }
