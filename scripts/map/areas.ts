/*
 * Reads the province maps of echarts and gathers their features into one list of cities and
 * districts, with outlines in degrees. readAreas goes through the files, finds a code for each
 * feature and has decode unpack the rings that are stored as text. Features with the same code are
 * joined, so a code occurs once in the result.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { areaList } from '@vant/area-data'

export type Point = [longitude: number, latitude: number]

/** A city, or a district of the cities that are provinces of their own. */
export interface Area {
  code: string
  name: string
  center: Point
  rings: Point[][]
}

interface ProvinceFile {
  features: {
    id?: string
    properties: { name: string; cp?: Point; longitude: number; latitude: number }
    geometry:
      | { type: 'Polygon'; coordinates: (string | Point[])[]; encodeOffsets: Point[] }
      | { type: 'MultiPolygon'; coordinates: (string | Point[])[][]; encodeOffsets: Point[][] }
  }[]
}

const folder = resolve(import.meta.dirname, 'node_modules/echarts/map/json/province')
/**
 * Serves features without an id. Cities come last, so a name that a county shares with a city
 * leads to the city.
 */
const codes = new Map(
  [...Object.entries(areaList.county_list), ...Object.entries(areaList.city_list)].map(([code, name]) => [
    name,
    code,
  ]),
)

/** A ring is kept as steps of 1/1024 of a degree, two letters each. */
function decode(letters: string, [x, y]: Point): Point[] {
  const step = (place: number) => {
    // The lowest bit holds the sign: "B" is 2 and gives 1, "A" is 1 and gives -1, "@" gives 0.
    const value = letters.charCodeAt(place) - 64
    return (value >> 1) ^ -(value & 1)
  }
  return Array.from({ length: letters.length / 2 }, (_, i) => {
    // Each step counts from the point before, and the first from the offset, so the order matters.
    x += step(2 * i)
    y += step(2 * i + 1)
    return [x / 1024, y / 1024]
  })
}

export function readAreas(): Area[] {
  const areas = new Map<string, Area>()
  for (const file of readdirSync(folder)) {
    const { features } = JSON.parse(readFileSync(resolve(folder, file), 'utf8')) as ProvinceFile
    for (const { id, properties, geometry } of features) {
      const { name, cp, longitude, latitude } = properties
      const code = id ?? codes.get(name)
      // A feature with neither an id nor a known name is left out silently.
      if (!code) continue
      const [drawn, offsets] =
        geometry.type === 'Polygon'
          ? [geometry.coordinates, geometry.encodeOffsets]
          : [geometry.coordinates.flat(), geometry.encodeOffsets?.flat()]
      const rings = drawn.map((ring, i) => (typeof ring === 'string' ? decode(ring, offsets[i]!) : ring))
      const known = areas.get(code)
      if (known) known.rings.push(...rings)
      else areas.set(code, { code, name, center: cp ?? [longitude, latitude], rings })
    }
  }
  return [...areas.values()]
}
