import { expect, it } from 'vitest'
import type { PlaceList, ReverseGeocode } from '#contract/places'
import { createWorld } from '../world'
import { areaAt, places } from './places'

const { app } = createWorld()

async function ask<Reply>(path: string, query: Record<string, string>) {
  const response = await app.request(`/outside/map/v3/${path}?${new URLSearchParams(query)}`)
  return (await response.json()) as Reply
}

it('knows only places that lie where their address says', () => {
  const misplaced = places.filter(({ longitude, latitude, parts }) => {
    const area = areaAt([longitude, latitude])
    return area?.city !== parts.city || (area.district && area.district !== parts.district)
  })
  expect(misplaced).toEqual([])
})

it.each([
  ['at a known place', '120.1013,30.2406', '浙江省杭州市西湖区法云弄1号'],
  ['in the street of one', '120.1030,30.2406', '浙江省杭州市西湖区法云弄'],
  ['in a city without any', '112.4540,34.6197', '河南省洛阳市'],
  ['in a city that is a province', '116.65,39.90', '北京市通州区'],
  ['at sea', '124,31', ''],
])('answers the address %s', async (_, location, address) => {
  const { regeocode } = await ask<ReverseGeocode>('geocode/regeo', { location, output: 'JSON' })
  expect(regeocode.formatted_address).toBe(address)
})

it('finds places by all words, the nearest first', async () => {
  const search = { keywords: '大学 学校', location: '114.06,22.54' }
  const { places: found } = await ask<PlaceList>('place/text', search)
  expect(found.slice(0, 2).map(({ name }) => name)).toEqual(['深圳大学', '中山大学南校园'])
  expect(found.every(({ kind }) => kind === '学校')).toBe(true)
})
