import type { Room } from '#contract/rooms'
import { endFailure } from '@/common/failures'
import { $http } from '@/common/http'
import { visit } from '@/common/navigation'
import { useSession } from '@/common/session'
import { showToast } from '@/kit/messages'
import { topPage } from '@/kit/pages'
import { removeStored, writeStored } from '@/kit/storage'
import { roomKinds } from './kinds'

const { userInfo, hasLogin, changeInfo } = useSession()

let lastTap = 0

/**
 * Enters a room, if it is of one of the `templates` that the calling page opens. The room's page finds the room in
 * storage, and the user's role there in the own record.
 */
export async function enterRoom(room: Room, templates: readonly number[]) {
  const tap = ++lastTap
  const page = topPage()
  const { room_num } = room
  // The role in another room must not count here.
  changeInfo({ userRole: {} })
  const { waste_id } = userInfo.value
  // Whose role can't be had enters like everybody else.
  const role = await $http('soundroom/getrole', 'get', { waste_id, room_num }).catch(endFailure)
  // Meanwhile the user has tapped another room, or has left for somewhere else.
  if (tap !== lastTap || page !== topPage() || !hasLogin.value) return
  if (role?.code === 1) changeInfo({ userRole: role.data })

  const template = Number(room.category?.template_id ?? NaN)
  if (!templates.includes(template)) return
  const kind = roomKinds.find(({ template_id }) => template_id === template)
  if (!kind) return showToast('该页面暂未开放')
  writeStored(kind.stored, room)
  if (!(await visit(kind.page, { query: { room_num } }))) removeStored(kind.stored)
}
