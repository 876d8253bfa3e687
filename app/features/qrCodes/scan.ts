import { showAuthTipModal } from '@/common/authorizeUtils'
import { serverUrl } from '@/common/mediaUrl'
import { visit } from '@/common/navigation'
import { refreshUser } from '@/common/refreshUser'
import { useSession } from '@/common/session'
import { goodsPageIn } from '@/features/shop/detail/goodsDetail'
import { enterGroup } from '@/features/groups/enterGroup'
import { showToast } from '@/kit/messages'
import { scanCode } from '@/kit/scan'
import { followAgain } from '@/features/people/follow'

/** Opens the own share code, which only somebody with a phone number has. */
export function openShareCode() {
  if (useSession().userInfo.value.state) void visit('/pages/user/qrcode')
  else showToast('请先绑定手机号!')
}

/** The page that tells others about a user. The user's share code holds its address. */
export const shareLink = (waste_id: number) => serverUrl(`share.html?ucode=${waste_id}&type=common`)

/** The brochure by which a user finds partners. Its code holds its address. */
export const brochureLink = (waste_id: number | string) =>
  serverUrl(`ppt/index.html?ucode=${waste_id}&type=common`)

/** The page that shows a scanned brochure, if it is one. */
function brochurePageIn(text: string) {
  const [, ucode] = /\/ppt\/index\.html\?ucode=(\d+)/.exec(text) ?? []
  return ucode && `/pages/service/hehuoren?ucode=${ucode}`
}

/** What stands between the first "?" of a text and the next; of two values the later one. */
function getUrlParams(text: string): Record<string, string> {
  const [, query = ''] = text.split('?')
  const pairs = query.split('&').map((pair) => pair.split('='))
  return Object.fromEntries(pairs.map(([name, value = '']) => [name, value]))
}

/** Reads the user out of a scanned share link. Any other text stands for itself. */
export function ownerOfLink(text: string) {
  if (!text.includes('common')) return text
  const { ucode } = getUrlParams(text)
  if (ucode === undefined) showToast('获取参数值失败!', { duration: 2000 })
  return ucode
}

/** Whether a scanned text invites to a group, whose number it holds as `session_code`. */
export const isGroupCode = (text: string) => text.includes('&scence=crowd')

/**
 * Scans a share code and follows its owner; the code of a group, a goods or a brochure leads there. The server reads
 * the user out of the scanned text, unless `targetOf` does it, which answers nothing where there is nothing to do.
 */
export async function scanToFollow(targetOf = (text: string): string | undefined => text) {
  if (!(await showAuthTipModal('android.permission.CAMERAROLL'))) return
  const text = await scanCode()
  if (!text) return
  const page = goodsPageIn(text) ?? brochurePageIn(text)
  if (page) return void visit(page)
  const target_id = targetOf(text)
  if (target_id === undefined) return
  if (isGroupCode(target_id)) return enterGroup(Number(getUrlParams(target_id).session_code) || 0)
  const waste_id = Number(getUrlParams(target_id).ucode ?? target_id)
  const { code, msg } = await followAgain(waste_id, undefined, target_id)
  showToast(code === 1 ? '关注成功!' : msg)
  // Otherwise lists would go on offering to follow the owner.
  if (code === 1) await refreshUser()
}
