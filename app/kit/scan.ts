import { requestPermission } from './permissions'
import { openWindow } from './windows'

/** Reads a QR code with the camera. Resolves with its text, or with nothing when there was none to read. */
export async function scanCode() {
  if (!(await requestPermission('android.permission.CAMERA'))) return
  return openWindow<string>(() => import('./CodeScanner.vue'))
}
