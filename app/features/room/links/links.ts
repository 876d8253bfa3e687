import type { RoomLink } from '#contract/roomLinks'
import type { Room } from '#contract/rooms'
import { useBusy } from '@/common/busy'
import { useCountdown } from '@/common/countdown'
import { dataOrTell, succeeds } from '@/common/failures'
import { direct, noPlatform } from '@/common/http'
import { computed, inject, type InjectionKey, provide, shallowRef, watch } from 'vue'
import type { RoomStay } from '../room'
import type { Wish } from './battles'
import { createInvitations } from './invitations'

/**
 * The link of an anchor's room with another one, and the contest of their gifts. The server tells everybody in both
 * rooms what becomes of it; only who runs the room can change it.
 */
function createLinks(room: RoomStay) {
  const { roomId: room_num, isStaff, onFrame, listen } = room
  const own = { ...noPlatform, room_num }
  const link = shallowRef<RoomLink>()
  const pk = computed(() => link.value?.pk)
  onFrame((frame) => {
    if ('link' in frame) link.value = frame.link ?? undefined
  })

  // Both rooms hear each other in a third one.
  watch(
    () => link.value?.id,
    (id) => listen(id ? `link${id}` : undefined),
  )

  const { left, start } = useCountdown()
  watch(pk, (pk) => {
    const told = pk?.left ?? 0
    // Told in whole seconds, it may differ by one.
    if (!told || Math.abs(told - left.value) > 1) start(told)
  })
  watch(left, (left) => {
    if (!left && pk.value?.isScoring && isStaff.value) void pktimeEnd()
  })

  /** The server ends a contest by itself, too, when this phone is out of reach. */
  function pktimeEnd() {
    const { masterScore: master_score, rivalScore: rival_score } = pk.value!
    return direct('soundroom/endpk', 'post', { ...own, master_score, rival_score })
  }

  /** Rooms to be linked with. A failure leaves those that were there. */
  const canLinkData = shallowRef<Room[]>([])
  async function loadAnchors() {
    const asked = { room_id: room_num, link: 'person_chat_room', pagesize: 100, page: 1 } as const
    const { code, data } = await direct('soundroom/roomlist', 'post', asked)
    if (code === 1) canLinkData.value = data.data
  }

  const { run: randomBattle } = useBusy((wish: Wish = {}) =>
    dataOrTell(direct('soundroom/randomwheat', 'post', { room_num, classify: 0, ...wish })),
  )
  const { run: beginPk } = useBusy(() =>
    dataOrTell(direct('soundroom/startpk', 'post', { ...own, event: 2 })),
  )
  const { run: closeLink } = useBusy(() => succeeds(direct('soundroom/closelinkwheat', 'post', own)))

  return {
    link,
    pk,
    /** The seconds until the contest ends. */
    left,
    canLinkData,
    loadAnchors,
    randomBattle,
    beginPk,
    closeLink,
    ...createInvitations(room),
  }
}

type Links = ReturnType<typeof createLinks>
const linksKey: InjectionKey<Links> = Symbol('links')

/** Lets the room of a page be linked with others, for all components of the page. */
export function provideLinks(room: RoomStay) {
  const links = createLinks(room)
  provide(linksKey, links)
  return links
}

export function useLinks() {
  const links = inject(linksKey)
  if (!links) throw new Error('Only the page of an anchor has links')
  return links
}
