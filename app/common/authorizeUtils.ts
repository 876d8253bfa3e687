import { onAndroid } from '@/kit/device'
import { ask } from '@/kit/messages'
import { holdsPermission, openPermissionSettings } from '@/kit/permissions'

interface Explanation {
  title: string
  describe: string
  /** Sends the user to the settings. */
  manual: string
}

// Scanning has a key of its own that no system grants, so that it is explained before every scan.
const explanations = {
  'android.permission.ACCESS_FINE_LOCATION': {
    title: '精良位置权限说明',
    describe: '便于您使用该功能发布位置信息，地图服务，请您确认授权，否则无法使用该功能',
    manual: '获取精良定位权限失败，请手动打开授权或检查系统定位开关',
  },
  'android.permission.ACCESS_COARSE_LOCATION': {
    title: '大概位置权限说明',
    describe: '便于您使用该功能查看同城分类下的信息，请您确认授权，否则无法使用该功能',
    manual: '获取大概位置权限失败，请手动打开授权',
  },
  'android.permission.READ_EXTERNAL_STORAGE': {
    title: '相册权限说明',
    describe:
      '便于您使用该功能上传/保存您的照片/图片/视频及用户实名认证信息等，请您确认授权，否则无法使用该功能',
    manual: '获取相册权限失败，请手动打开授权',
  },
  'android.permission.CAMERA': {
    title: '拍摄权限说明',
    describe: '便于您使用该功能拍摄身份证、照片、视频、扫码等信息，请您确认授权，否则无法使用该功能',
    manual: '获取拍摄权限失败，请手动打开授权',
  },
  'android.permission.CALL_PHONE': {
    title: '拨打电话权限说明',
    describe: '便于您使用该功能拨打客服电话，请您确认授权，否则无法使用该功能',
    manual: '获取拨打电话权限失败，请手动打开授权',
  },
  'android.permission.RECORD_AUDIO': {
    title: '麦克风权限说明',
    describe: '便于您使用该功能发布声音、语音通话，请您确认授权，否则无法使用该功能',
    manual: '获取麦克风权限失败，请手动打开授权',
  },
  'android.permission.CAMERAROLL': {
    title: '相机扫码权限说明',
    describe: '相机扫码权限便于您使用相机功能扫描二维码;请您确认授权，否则无法使用该功能',
    manual: '获取相机/相册权限失败，请手动打开授权',
  },
} satisfies Record<string, Explanation>

type ExplainedPermission = keyof typeof explanations

/**
 * Explains on Android why a permission is needed, before the system asks for it.
 * On false the caller drops the action without a message.
 */
export async function showAuthTipModal(permission: ExplainedPermission) {
  if (!onAndroid() || holdsPermission(permission)) return true
  const { title, describe } = explanations[permission]
  return ask({ title, content: describe })
}

/** Offers the way to the permission settings; does not wait for the choice. */
export async function showManualAuth(permission: ExplainedPermission) {
  if (!onAndroid()) return true
  const question = ask({ title: '提示', content: explanations[permission].manual, confirm: '去设置' })
  void question.then(async (confirmed) => {
    if (confirmed) await openPermissionSettings()
  })
}
