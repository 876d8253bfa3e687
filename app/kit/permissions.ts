import { device, onAndroid } from './device'
import { askOutside } from './messages'

const names: Record<string, string> = {
  'android.permission.ACCESS_FINE_LOCATION': '获取此设备的精确位置',
  'android.permission.ACCESS_COARSE_LOCATION': '获取此设备的大致位置',
  'android.permission.READ_EXTERNAL_STORAGE': '访问照片和视频',
  'android.permission.CAMERA': '拍摄照片和录制视频',
  'android.permission.CALL_PHONE': '拨打电话',
  'android.permission.RECORD_AUDIO': '录制音频',
}

/** Whether the system has granted a permission to the app. */
export const holdsPermission = (permission: string) => device.permissions.includes(permission)

/** Lets the system ask the user for a permission it has not granted yet. */
export async function requestPermission(permission: string) {
  if (holdsPermission(permission)) return true
  const name = names[permission]
  if (!name) return false
  const granted = await askOutside({
    app: onAndroid() ? 'Android 系统' : 'iOS 系统',
    title: `要允许“Wenlo交友”${name}吗？`,
    choices: [
      { text: '使用时允许', value: true },
      { text: '不允许', value: false },
    ],
  })
  if (granted) device.permissions.push(permission)
  return granted
}
