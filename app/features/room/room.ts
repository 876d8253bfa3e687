import type { RoomFrame } from '#contract/roomFrames'
import { audioRoleOf, minutePriceOf } from '#contract/rooms'
import { succeeds } from '@/common/failures'
import { direct } from '@/common/http'
import { visit } from '@/common/navigation'
import { openCustomerService } from '@/common/openChat'
import { useSession } from '@/common/session'
import { ask, showToast } from '@/kit/messages'
import { closePage, onBeforeCover, onPageHide, usePage } from '@/kit/pages'
import { readStored, removeStored, writeStored } from '@/kit/storage'
import { createEventHook } from '@vueuse/core'
import { inject, type InjectionKey, onBeforeUnmount, provide, ref, watch } from 'vue'
import { createBackgrounds } from './backgrounds'
import { randcolor } from './colours'
import { createReceivers } from './gifts/receivers'
import type { RoomKind } from './kinds'
import { useLines } from './lines/lines'
import { usePresentPeople } from './people/presentPeople'
import { useRoomInfo } from './roomInfo'
import { useRoomSocket } from './roomSocket'
import { useRoomSound } from './roomSound'
import { useMicrophone } from './seats/microphone'
import { useSeats } from './seats/seats'
import { createStayTime } from './stayTime'

const noRight = '用户权限不足!'

/**
 * The user's stay in a voice room, from the opening of its page to its end: who is there, who sits where, who speaks,
 * what is said. The server keeps all of it; the phone says what it wants, and shows what it hears.
 */
function createRoom(kind: RoomKind) {
  const { userInfo, hasLogin } = useSession()
  const page = usePage()
  const { stored } = kind
  const record = stored && readStored(stored)
  const roomId = kind.room_num ?? (Number(record?.room_num) || 0)
  /** Leaves by closing the page, also when another one lies over it. */
  const closeRoom = () => closePage(page)

  // What everybody in the room sees alike.
  const { on: onFrame, trigger: heard } = createEventHook<[frame: RoomFrame]>()
  const { roomInfo, role, isStaff, getRoomInfo } = useRoomInfo(roomId, onFrame, closeRoom)
  const roomLivePeople = usePresentPeople(onFrame)
  const { commentList, lastComment, commentAdd } = useLines(roomId, onFrame)
  const { roomData, manageWheatInfo, ownPlace, is_microphone } = useSeats(onFrame, {
    hidesHost: () => !!kind.hidesHost && !isStaff.value,
    seatless: kind.seatless,
  })
  const { connected, want, ...socket } = useRoomSocket(roomId, { lastComment, heard })

  // What the user hears and says.
  const sound = useRoomSound(() => {
    // The next page may be of the same room, where the microphone would seem to be open.
    microphone.closeHere()
    closeRoom()
  })
  const microphone = useMicrophone({
    room_num: roomId,
    ownPlace,
    is_microphone,
    sound,
    want,
    refusal() {
      if (kind.seatless) return isStaff.value ? undefined : noRight
      return ownPlace.value === undefined ? '请先上麦!' : undefined
    },
    paid: kind.paid,
    solvent: kind.solvent,
    price: () => (roomInfo.value ? minutePriceOf(roomInfo.value, role.value) : 0),
  })
  /** Hears the room, or the one in which it hears another room, too. */
  const listen = (audioRoom = String(roomId)) =>
    sound.enter(audioRoleOf(kind.template_id, role.value), audioRoom)

  // Coming and going.
  const stayTime = kind.timed && createStayTime(roomId, kind.timed)

  function enter() {
    if (!hasLogin.value) return void visit('/pages/login/login')
    if (!roomId) return showToast('缺少房间信息!')
    void getRoomInfo()
    void stayTime?.begin()
    socket.open()
    if (!kind.silent) listen()
  }
  enter()

  // Whoever is banned or signed out meanwhile finds no way back, and has to hear of it.
  watch(connected, (connected) => {
    if (!connected) void getRoomInfo()
  })
  onFrame((frame) => {
    if (frame.code === 'enterroom') microphone.catchUp()
    else if (frame.code === 'refused') showToast(frame.msg)
    else if (frame.code === 'debar_room' && stored) writeStored(stored, frame.data)
    else if (frame.code === 'kick_out_room' && frame.waste_id === userInfo.value.waste_id) {
      showToast(frame.text)
      closeRoom()
    }
  })

  const hasLeft = ref(false)
  /** Leaves the room but not the page, where nothing more is heard. */
  function closeSocket() {
    hasLeft.value = true
    socket.leave()
    commentList.value = []
  }
  /** Whoever has a seat may not want to lose it for a look at another page. */
  const mayLeave = async () =>
    !hasLogin.value ||
    ownPlace.value === undefined ||
    (await ask({ content: '离开房间将失去麦位,是否继续?' }))
  if (kind.leftHidden) onPageHide(closeSocket)
  if (kind.endsHidden) {
    onBeforeCover(mayLeave)
    onPageHide(closeRoom)
  }

  onBeforeUnmount(() => {
    socket.leave()
    stayTime?.end()
    // Another room may have been opened meanwhile.
    if (stored && kind.endsHidden && readStored(stored)?.room_num === roomId) removeStored(stored)
  })

  return {
    kind,
    roomId,
    roomInfo,
    backgrounds: createBackgrounds(record, roomInfo),
    isStaff,
    roomLivePeople,
    roomData,
    manageWheatInfo,
    receivers: createReceivers(manageWheatInfo, roomData, userInfo),
    commentList,
    volumes: sound.volumes,
    listen,
    /** Of the colour that this stay has. */
    randIndex: Math.floor(Math.random() * randcolor.length),
    connected,
    /** Hears each frame of the socket. */
    onFrame,

    wheatChange: (use_wheat: number) => want({ code: 'user_wheat', use_wheat }),
    manageWheat() {
      if (isStaff.value) want({ code: 'manage_wheat' })
      else showToast(noRight, { duration: 2000 })
    },
    leaveWheat: () => microphone.silence(() => want({ code: 'user_leave_wheat' })),
    is_microphone: microphone.isOpen,
    openMicoff: microphone.openMicoff,
    onTooPoor: microphone.onTooPoor,

    commentAdd,

    // What staff alone may do; the server sees to that.
    /** Forbids somebody to speak who is allowed to now, or the reverse. */
    noSpeaking: (waste_id: number, allowSpeak: boolean) =>
      succeeds(direct('soundroom/speak', 'get', { room_id: roomId, type: allowSpeak ? 0 : 1, waste_id })),
    downWheat: (waste_id: number) => want({ code: 'down_wheat', waste_id }),
    proposeRoom: (waste_id: number) => want({ code: 'kick_out_room', waste_id }),
    /** Puts somebody out for good. */
    async debarRoom(waste_id: number, name: string) {
      if (!(await ask({ content: `确定禁止${name}进入房间？禁入后不能恢复` }))) return
      const { msg } = await direct('soundroom/debar', 'get', { room_id: roomId, waste_id })
      showToast(msg, { duration: 2000 })
    },

    /** Records how long the user has been here so far. */
    endStay: () => stayTime?.end(),
    closeRoom,
    /** The page is open, but no longer in the room. */
    hasLeft,
    /** Leaves the room for a chat with customer service. */
    async chatkefu() {
      if (kind.paid && !(await mayLeave())) return
      closeRoom()
      await openCustomerService()
    },
  }
}

export type RoomStay = ReturnType<typeof createRoom>
const roomKey: InjectionKey<RoomStay> = Symbol('room')

/** Enters the room that the page was opened for, for all components of the page. */
export function provideRoom(kind: RoomKind) {
  const room = createRoom(kind)
  provide(roomKey, room)
  return room
}

/** The room of the page that a component belongs to. */
export function useRoom() {
  const room = inject(roomKey)
  if (!room) throw new Error('Only the page of a room has one')
  return room
}
