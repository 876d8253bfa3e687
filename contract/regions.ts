import { areaList } from '@vant/area-data'

/** A district, and what it lies in, as records and forms name them. */
export interface Region {
  area_code: string
  /** The full name: "湖北省武汉市江汉区". */
  address: string
  province_name: string
  city_name: string
  area_name: string
}

/** Nothing for a code that is no district's. */
export function regionOf(area_code: string): Region | undefined {
  if (!Object.hasOwn(areaList.county_list, area_code)) return
  const area_name = areaList.county_list[area_code]!
  const province_name = areaList.province_list[`${area_code.slice(0, 2)}0000`]!
  // Some districts belong to no city; the table then has a word in its place.
  const group = areaList.city_list[`${area_code.slice(0, 4)}00`]!
  const city_name = group === '县' ? province_name : /直辖县/.test(group) ? area_name : group
  const address = [...new Set([province_name, city_name, area_name])].join('')
  return { area_code, address, province_name, city_name, area_name }
}

/** The towns of each district in a province, each behind the end of its code: "001中韩街道 002沙子口街道". */
export type Towns = Record<string, string>

/** Those of one district, as pickers list them. */
export const townsIn = (towns: Towns, district: string) =>
  (towns[district]?.split(' ') ?? []).map((town) => ({
    value: district + town.slice(0, 3),
    text: town.slice(3),
  }))

/** A town as a part of its district. Nothing for a code that is no town's. */
export function townOf(towns: Towns, area_code: string): Region | undefined {
  const district = area_code.slice(0, 6)
  const region = regionOf(district)
  const town = townsIn(towns, district).find(({ value }) => value === area_code)
  return region && town && { ...region, area_code, address: region.address + town.text }
}
