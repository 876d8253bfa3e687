import type { PlaceList, ReverseGeocode } from '#contract/places'
import { mapKey, mapService } from '@/settings'
import { request } from '../request'
import type { Position } from './projection'

// The web service of the map provider: addresses and known places.

async function ask<Reply>(path: string, data: Record<string, string>) {
  const { statusCode, data: reply } = await request(`${mapService}/v3/${path}`, {
    data: { key: mapKey, output: 'JSON', ...data },
  })
  if (statusCode !== 200) throw new Error('地图服务暂时不可用')
  return reply as Reply
}

const text = ({ longitude, latitude }: Position) => `${longitude.toFixed(6)},${latitude.toFixed(6)}`

/** The address of a position, and the known places around it. */
export async function reverseGeocode(position: Position) {
  const { regeocode } = await ask<ReverseGeocode>('geocode/regeo', { location: text(position) })
  return regeocode
}

export async function searchPlaces(keywords: string, near: Position) {
  return (await ask<PlaceList>('place/text', { keywords, location: text(near) })).places
}

export async function placesBetween(corner: Position, opposite: Position) {
  const polygon = `${text(corner)}|${text(opposite)}`
  return (await ask<PlaceList>('place/polygon', { polygon })).places
}
