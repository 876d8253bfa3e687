import { type Room, RoomTemplate } from '#contract/rooms'
import { endFailure } from '@/common/failures'
import { $http } from '@/common/http'
import { visit } from '@/common/navigation'
import { useSession } from '@/common/session'
import { showToast } from '@/kit/messages'
import { topPage } from '@/kit/pages'
import { removeStored, writeStored } from '@/kit/storage'
import { shallowRef } from 'vue'
import { type RoomKind, roomKinds } from './kinds'

const { userInfo, hasLogin, changeInfo } = useSession()

type Numbered = Pick<Room, 'room_num'>

/** The room that the user has tapped, until its page opens. */
export const entering = shallowRef<Numbered>()

/**
 * Enters a room, if it is of one of the `templates` that the calling page opens; most open all. The room's page finds
 * the room in storage, and the user's role there in the own record.
 */
export async function enterRoom(room: Room, templates?: number[]) {
  if (await takeRole(room)) await openIn(room, templates)
}

/** Enters a room of which the calling page knows the number only. */
export async function enterRoomNumber(room_num: number) {
  const page = topPage()
  const [wanted, { code, data }] = await Promise.all([
    takeRole({ room_num }),
    $http('soundroom/getroominfo', 'get', { room_id: room_num }),
  ])
  if (wanted && code === 1 && page === topPage()) await openIn(data)
}

async function openIn(room: Room, templates: number[] = Object.values(RoomTemplate)) {
  const template = Number(room.category?.template_id ?? NaN)
  if (!templates.includes(template)) return
  const kind = roomKinds.find(({ template_id }) => template_id === template)
  if (kind) await open(room, kind)
  else showToast('该页面暂未开放')
}

/** Resolves whether the user still wants to enter. */
async function takeRole(room: Numbered) {
  const page = topPage()
  entering.value = room
  // The role in another room must not count here.
  changeInfo({ userRole: {} })
  const asked = { waste_id: userInfo.value.waste_id, room_num: room.room_num }
  // Whose role can't be had enters like everybody else.
  const role = await $http('soundroom/getrole', 'get', asked).catch(endFailure)
  // Meanwhile another room was tapped.
  if (entering.value !== room) return false
  entering.value = undefined
  if (page !== topPage() || !hasLogin.value) return false
  if (role?.code === 1) changeInfo({ userRole: role.data })
  return true
}

async function open(room: Room, { stored, page }: RoomKind) {
  if (stored) writeStored(stored, room)
  const opened = await visit(page, { query: { room_num: room.room_num } })
  if (!opened && stored) removeStored(stored)
}
