import { onAndroid } from '../device'
import { openLink } from '../links'
import { alertText, choose } from '../messages'

interface MarkedPlace {
  address: string
  /** Degrees in GCJ-02, as letters carry them. */
  latitude: string | number
  longitude: string | number
}

/** The links by which map apps show a place. */
const mapApps: Record<string, (place: MarkedPlace) => string> = {
  腾讯地图: ({ latitude, longitude, address }) =>
    `qqmap://map/geocoder?coord=${latitude},${longitude}&referer=${address}`,
  百度地图: ({ latitude, longitude, address }) =>
    `baidumap://map/marker?location=${latitude},${longitude}&title=${address}` +
    (onAndroid()
      ? '&coord_type=gcj02&src=andr.baidu.openAPIdemo'
      : `&content=${address}&src=ios.baidu.openAPIdemo&coord_type=gcj02`),
  高德地图: ({ latitude, longitude, address }) =>
    onAndroid()
      ? `androidamap://viewMap?sourceApplication=appname&poiname=${address}&lat=${latitude}&lon=${longitude}&dev=0`
      : `iosamap://viewMap?sourceApplication=applicationName&poiname=${address}&lat=${latitude}&lon=${longitude}&dev=0`,
}

/** Lets the user choose a map app and opens a place there. */
export async function openInMapApp(place: MarkedPlace) {
  const link = Object.values(mapApps)[await choose(Object.keys(mapApps), '选择地图应用')]
  if (!link) return
  const address = encodeURIComponent(place.address)
  if (!(await openLink(link({ ...place, address }), place.address)))
    await alertText('本机未安装指定的地图应用')
}
