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
