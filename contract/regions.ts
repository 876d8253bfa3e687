import { areaList } from '@vant/area-data'

/** A district, and what it lies in. */
export interface Region {
  code: string
  /** The full name: "湖北省武汉市江汉区". */
  name: string
  provinceName: string
  cityName: string
  areaName: string
}

/** Nothing for a code that is no district's. */
export function regionOf(code: string): Region | undefined {
  if (!Object.hasOwn(areaList.county_list, code)) return
  const areaName = areaList.county_list[code]!
  const provinceName = areaList.province_list[`${code.slice(0, 2)}0000`]!
  // Some districts belong to no city; the table then has a word in its place.
  const group = areaList.city_list[`${code.slice(0, 4)}00`]!
  const cityName = group === '县' ? provinceName : /直辖县/.test(group) ? areaName : group
  return {
    code,
    name: [...new Set([provinceName, cityName, areaName])].join(''),
    provinceName,
    cityName,
    areaName,
  }
}
