import { showAuthTipModal } from '@/common/authorizeUtils'
import { locate } from '@/kit/map/position'
import { reverseGeocode } from '@/kit/map/service'
import { showToast } from '@/kit/messages'
import { usualCity } from '@/settings'

const COARSE = 'android.permission.ACCESS_COARSE_LOCATION'

/** Explains why the app asks for the place. False: the user would rather not. */
export const mayLocate = () => showAuthTipModal(COARSE)

/** Where the phone is, as the feed of a city is asked for. Nothing when that can't be found; the user knows why. */
export async function findCity() {
  const position = await locate('COARSE').catch(
    ({ message }: Error) => void showToast(message || '获取当前位置失败!'),
  )
  if (!position) return
  try {
    const { parts } = await reverseGeocode(position)
    return {
      latitude: position.latitude.toFixed(6),
      longitude: position.longitude.toFixed(6),
      cityname: parts.city || usualCity,
    }
  } catch {
    showToast('获取地址失败，将导致部分功能不可用')
  }
}
