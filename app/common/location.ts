import { choosePlace } from '@/kit/map/choosePlace'
import type { PickedPlace } from '@/kit/map/projection'
import type { Ref } from 'vue'
import { showAuthTipModal } from './authorizeUtils'
import { $http } from './http'

/** Coordinates are GCJ-02 with six decimals. */
interface LocatedAddress {
  address: string
  longitude: string
  latitude: string
}

/** What a page lets the picked place go to: those of the targets that it uses. */
interface Host {
  /** Of "talk", the place of a post. */
  subData?: Ref<LocatedAddress & { city: string }>
  /** Of "chat": the place, and the sign that it is there. */
  chatSubData?: Ref<LocatedAddress>
  getAddress?: Ref<boolean>
  /** Of "setting": runs when the server has stored the user's position. */
  Refresh?: () => void
}

interface RegionParts {
  /** Province, autonomous region, municipality or special administrative region. */
  REGION_PROVINCE: string | null
  REGION_CITY: string | null
  /** District or county. */
  REGION_COUNTRY: string | null
  /** The rest, with the name of the place in parentheses. */
  ADDRESS: string | null
}

const municipalities = /^(北京市|天津市|重庆市|上海市|香港特别行政区|澳门特别行政区)/

/** How a city ends. The first that a district follows counts; a city without districts comes last. */
const cities = [
  /^(.*?市)(.*?[市区县])(.*)$/s,
  /^(.*?地区)(.*?[市区县])(.*)$/s,
  /^(.*?特别行政区)(.*?[市区县])(.*)$/s,
  /^(.*?市)()(.*)$/s,
]

/** Splits the address of a Chinese place. Parts that it does not have are null. */
export function formatLocation({ address, name }: Pick<PickedPlace, 'address' | 'name'>): RegionParts {
  const municipality = municipalities.exec(address)?.[0]
  const province = municipality ?? /^.*?(省|自治区)/s.exec(address)?.[0]
  const rest = municipality ? address : address.slice(province?.length ?? 0)
  const [, city, district, street] = cities.map((city) => city.exec(rest)).find(Boolean) ?? []
  return {
    REGION_PROVINCE: province ?? null,
    REGION_CITY: city ?? null,
    REGION_COUNTRY: district || null,
    ADDRESS: street === undefined ? null : `${street}(${name})`,
  }
}

/** Lets the user pick a place on the map, once they know what for. */
export async function pickPlace() {
  if (!(await showAuthTipModal('android.permission.ACCESS_FINE_LOCATION'))) return
  return choosePlace()
}

/** Lets the user of a page pick a place: `goMap('chat')` fills what the page has given for "chat". */
export function usePlaces(host: Host) {
  const targets: Record<string, (place: PickedPlace, located: LocatedAddress) => unknown> = {
    talk(place, located) {
      if (host.subData)
        host.subData.value = {
          ...host.subData.value,
          ...located,
          city: formatLocation(place).REGION_CITY ?? '',
        }
    },
    chat(_, located) {
      if (host.chatSubData) host.chatSubData.value = located
      if (host.getAddress) host.getAddress.value = true
    },
    async setting(_, located) {
      const { code } = await $http('ucenter/setposition', 'post', located)
      if (code === 1) host.Refresh?.()
    },
  }

  async function goMap(target: string) {
    const place = await pickPlace()
    if (!place) return
    const { address, longitude, latitude } = place
    await targets[target]?.(place, {
      address,
      longitude: longitude.toFixed(6),
      latitude: latitude.toFixed(6),
    })
  }
  return { goMap }
}
