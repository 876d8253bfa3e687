import { device, onAndroid } from './device'
import { askOutside } from './messages'

/** The permissions that the app may ask for, by Android's names, and what they allow. */
const names: Record<string, string> = {
  'android.permission.ACCESS_FINE_LOCATION': '获取此设备的精确位置',
  'android.permission.ACCESS_COARSE_LOCATION': '获取此设备的大致位置',
  'android.permission.READ_EXTERNAL_STORAGE': '访问照片和视频',
  'android.permission.CAMERA': '拍摄照片和录制视频',
  'android.permission.CALL_PHONE': '拨打电话',
  'android.permission.RECORD_AUDIO': '录制音频',
}

export const systemPermissions = Object.keys(names)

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

/** The system's page with the permissions of this app, where the user can grant and take them back. */
export async function openPermissionSettings() {
  for (;;) {
    const chosen = await askOutside({
      app: '系统设置',
      title: 'Wenlo交友的权限',
      choices: [
        ...Object.entries(names).map(([permission, name]) => ({
          text: `${name}:${holdsPermission(permission) ? '已允许' : '已禁止'}`,
          value: permission,
        })),
        { text: '返回Wenlo交友', value: '' },
      ],
    })
    if (!chosen) return
    const place = device.permissions.indexOf(chosen)
    if (place < 0) device.permissions.push(chosen)
    else device.permissions.splice(place, 1)
  }
}
