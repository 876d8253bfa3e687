import { requestPermission } from '../permissions'
import { toGcj02 } from './gcj02'

/** By the codes of the browser's refusal. */
const refusals: Record<number, string> = {
  1: '请在设置里允许定位',
  2: '暂时无法获取当前位置',
  3: '获取当前位置超时',
}

/**
 * Where the phone is, in GCJ-02, once the user lets the app know. Rejects with a message for the user. For a city
 * 'COARSE' will do.
 */
export async function locate(precision: 'FINE' | 'COARSE' = 'FINE') {
  if (!(await requestPermission(`android.permission.ACCESS_${precision}_LOCATION`)))
    throw new Error('请在设置里允许定位')
  const { coords } = await new Promise<GeolocationPosition>((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(resolve, reject, { timeout: 10_000, maximumAge: 60_000 }),
  ).catch(({ code }: GeolocationPositionError) => {
    throw new Error(refusals[code])
  })
  return toGcj02({ longitude: coords.longitude, latitude: coords.latitude })
}
