import { Mark } from '#contract/marks'
import { showAuthTipModal } from '@/common/authorizeUtils'
import { $http } from '@/common/http'
import { visit } from '@/common/navigation'
import { useSession } from '@/common/session'
import { showToast } from '@/kit/messages'
import { scanCode } from '@/kit/scan'

/** Opens the own share code, which only somebody with a phone number has. */
export function openShareCode() {
  if (useSession().userInfo.value.state) void visit('/pages/user/qrcode')
  else showToast('请先绑定手机号!')
}

/**
 * Scans a share code and follows its owner. The server reads the user out of the scanned text, unless `targetOf`
 * does it, which answers nothing once it has told why not.
 */
export async function scanToFollow(targetOf = (text: string): string | undefined => text) {
  if (!(await showAuthTipModal('android.permission.CAMERAROLL'))) return
  const text = await scanCode()
  if (!text) return
  const target_id = targetOf(text)
  if (target_id === undefined) return
  const sent = { platform: 'myapp', target_id, classify: Mark.follow, type: 4 }
  const { code, msg } = await $http('favorite/create', 'post', sent).catch(() => ({
    code: 0,
    msg: '获取数据异常',
  }))
  showToast(code === 1 ? '关注成功!' : msg)
}
