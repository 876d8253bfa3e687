import { openWindow } from '../windows'
import type { PickedPlace } from './projection'

/**
 * Lets the user pick a place on the phone's own map window; resolves with nothing when the user leaves it or it
 * can't open.
 */
export const choosePlace = () =>
  openWindow<PickedPlace>(() => import('./PlacePicker.vue'), undefined, '获取坐标异常!')
