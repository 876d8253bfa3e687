import type {
  CommentFrame,
  RoomFrame,
  RoomFrameSent,
  RoomMember,
  RoomSeat,
  SongFrame,
} from '#contract/roomFrames'
import { isRoomStaff } from '#contract/roomRoles'
import { audioRoleOf, HOST_SEAT, minutePriceOf, type Room, SEATS, tooPoorFor } from '#contract/rooms'
import { buy } from '@/common/buy'
import { useBusy } from '@/common/busy'
import { dataOrTell, endFailure } from '@/common/failures'
import { $http, direct } from '@/common/http'
import { visit } from '@/common/navigation'
import { openCustomerService } from '@/common/openChat'
import { useSession } from '@/common/session'
import { untilAnswered } from '@/common/untilAnswered'
import { mayRecord } from '@/components/voice/take'
import { useVoiceRoom } from '@/features/voiceCalls/voiceRoom'
import type { Written } from '@/features/compose/sending'
import { useGiftCount } from '@/features/gifts/giftCount'
import { useBalance } from '@/features/money/balance'
import { showToast } from '@/kit/messages'
import { closePage, onPageHide, usePage } from '@/kit/pages'
import { NoAnswer } from '@/kit/request'
import { useSocket } from '@/kit/socket'
import { readStored, removeStored, writeStored } from '@/kit/storage'
import { appServer, roomServer } from '@/settings'
import { createEventHook, refAutoReset } from '@vueuse/core'
import { computed, inject, type InjectionKey, onBeforeUnmount, provide, ref, shallowRef, watch } from 'vue'
import { createBackgrounds } from './backgrounds'
import { randcolor } from './colours'
import { createReceivers } from './gifts/receivers'
import type { RoomKind } from './kinds'

/** Longer ago than that, nobody reads on. */
const SHOWN = 300

/** What is told in a room. */
type Line = CommentFrame | SongFrame

const noRight = '用户权限不足!'

const empty: RoomSeat = {
  isUse: 0,
  name: '',
  avatar: '',
  unit_price: 0,
  allowSpeak: true,
  micoffState: false,
}

/**
 * The user's stay in a voice room, from the opening of its page to its end: who is there, who sits where, who speaks,
 * what is said. The server keeps all of it; the phone says what it wants, and shows what it hears.
 */
function createRoom(kind: RoomKind) {
  const { userInfo, hasLogin } = useSession()
  const page = usePage()
  const record = kind.stored && readStored(kind.stored)
  const roomId = kind.room_num ?? (Number(record?.room_num) || 0)

  /** The room as the server knows it now. */
  const roomInfo = shallowRef<Room>()
  /** What the user is here, also while another room lies over this one. */
  const role = shallowRef(userInfo.value.userRole)
  const isStaff = computed(() => isRoomStaff(role.value))

  // What everybody in the room sees alike.
  const roomLivePeople = shallowRef<RoomMember[]>([])
  const roomData = shallowRef<RoomSeat[]>(Array.from({ length: SEATS }, () => empty))
  const manageWheatInfo = shallowRef(empty)
  const commentList = shallowRef<Line[]>([])
  const frames = createEventHook<[frame: RoomFrame]>()

  /** By this name the server knows the page again when its line is lost. */
  const pageName = crypto.getRandomValues(new Uint32Array(2)).join('-')
  /** The newest comment in the room. Whatever comes after it while this phone is out of reach is fetched later. */
  let lastComment: number | undefined

  const socket = useSocket<RoomFrameSent, RoomFrame>({
    address() {
      const { token } = userInfo.value
      const visit = { roomid: `${roomId}`, page: pageName, after: `${lastComment ?? ''}`, server: appServer }
      return `${roomServer}?${new URLSearchParams({ type: 'enterroom', ...visit, token })}`
    },
    heartbeat: { frame: { code: 'heartbeat' }, every: 200_000 },
    heard(frame) {
      handlerMsg(frame)
      void frames.trigger(frame)
    },
  })

  /** Asks for something that the user has tapped. What becomes of it is heard from the server. */
  function want(frame: RoomFrameSent) {
    if (!socket.send(frame)) endFailure(new NoAnswer())
  }

  function handlerMsg(frame: RoomFrame) {
    if ('room' in frame) {
      roomInfo.value = frame.room
      role.value = frame.role
    }
    if ('get_wheat_data' in frame) {
      const [sat, spoke] = [ownPlace.value !== undefined, is_microphone.value]
      roomData.value = frame.get_wheat_data
      const host = frame.get_manager_wheat_data
      manageWheatInfo.value = kind.hidesHost && !isStaff.value && !isOwn(host) ? empty : host
      // This phone is back. Nobody has told it what it has lost meanwhile.
      if (frame.code === 'enterroom') {
        if (sat && ownPlace.value === undefined && !kind.seatless) showToast('网络中断，你已下麦')
        else if (spoke && !is_microphone.value) showToast('网络中断，麦克风已关闭')
      }
    }
    if (frame.code === 'enterroom') {
      roomLivePeople.value = frame.data
      addComments(frame.comments)
      lastComment = Math.max(lastComment ?? 0, frame.last_comment)
    } else if (frame.code === 'join_room') roomLivePeople.value = [...roomLivePeople.value, frame.data]
    else if (frame.code === 'comment') addComments([frame])
    else if (frame.code === 'choose_song') showLines([frame])
    else if (frame.code === 'leave_room' || frame.code === 'kick_out_room') {
      roomLivePeople.value = roomLivePeople.value.filter(({ info }) => info.waste_id !== frame.waste_id)
      if (frame.code === 'kick_out_room' && frame.waste_id === userInfo.value.waste_id) {
        showToast(frame.text)
        closeRoom()
      }
    } else if (frame.code === 'debar_room') {
      roomInfo.value = frame.data
      if (kind.stored) writeStored(kind.stored, frame.data)
    } else if (frame.code === 'refused') showToast(frame.msg)
  }

  const showLines = (lines: Line[]) => (commentList.value = [...commentList.value, ...lines].slice(-SHOWN))

  function addComments(comments: CommentFrame[]) {
    const missed = comments.filter(({ id }) => id > (lastComment ?? 0))
    if (!missed.length) return
    showLines(missed)
    lastComment = missed.at(-1)!.id
  }

  // The own place. An open microphone follows what the server says: whoever is taken off a seat is silent.
  const isOwn = ({ isUse }: RoomSeat) => isUse === userInfo.value.waste_id
  /** The own seat: 0 to 9, `HOST_SEAT`, or nothing. */
  const ownPlace = computed(() => {
    const place = roomData.value.findIndex(isOwn)
    if (place >= 0) return place
    return isOwn(manageWheatInfo.value) ? HOST_SEAT : undefined
  })
  const is_microphone = computed(() =>
    [manageWheatInfo.value, ...roomData.value].some((seat) => isOwn(seat) && seat.micoffState),
  )

  /** Who speaks now, and how loud, by their numbers. Nobody tells that all are silent. */
  const volumes = refAutoReset<Partial<Record<number, number>>>({}, 700)
  const sound = useVoiceRoom({
    kind: 'room',
    giveWay() {
      // The next page may be of the same room, where the microphone would seem to be open.
      if (speaksHere.value) void endAudio()
      closeRoom()
    },
    volumes(heard) {
      volumes.value = Object.fromEntries(
        heard.map(({ userId, volume }) => [Number(userId.split('_')[1]), volume]),
      )
    },
  })

  /** The running microphone that the user pays for. */
  let voice_id: number | undefined
  /** The microphone was opened on this phone. Another one of the same user stays silent. */
  const speaksHere = ref(false)
  const refusals = createEventHook<[]>()

  watch(is_microphone, (open) => {
    if (open) return
    voice_id = undefined
    speaksHere.value = false
  })
  /** After a call the microphone is as it was before. */
  const speaks = computed(() => is_microphone.value && speaksHere.value && sound.isHeard.value)
  watch(speaks, async (open) => {
    if (!open) return sound.closeMicrophone()
    if ((await sound.openMicrophone()) || !speaks.value) return
    showToast('开启语音失败!')
    await endAudio()
  })

  /** Answers the running microphone again when the first answer was lost. */
  async function startAudio() {
    const sound_room_wheat = ownPlace.value!
    const asked = { scene: 1, room_num: roomId, sound_room_wheat }
    const { code, msg, data } = await direct('voice/startaudio', 'post', asked)
    if (code === 1) return void (voice_id = data.id)
    speaksHere.value = false
    showToast(msg)
    if (code === 2) void refusals.trigger()
  }

  async function endAudio() {
    if (!kind.paid) return void want({ code: 'user_close_wheat' })
    if (!voice_id) await startAudio()
    if (voice_id) await dataOrTell(direct('voice/endaudio', 'post', { event: 0, scene: 1, voice_id }))
  }

  const { balance, refreshBalance } = useBalance()
  async function canPay() {
    await refreshBalance()
    const price = roomInfo.value ? minutePriceOf(roomInfo.value, role.value) : 0
    if (balance.value < price) showToast(tooPoorFor(price))
    return balance.value >= price
  }

  const mayOpen = () => (kind.seatless ? isStaff.value : ownPlace.value !== undefined)
  const { run: openMicoff } = useBusy(async () => {
    if (kind.solvent && !is_microphone.value && !(await canPay())) return
    if (!mayOpen()) return showToast(kind.seatless ? noRight : '请先上麦!')
    if (is_microphone.value) return endAudio()
    if (!(await mayRecord()) || !mayOpen()) return
    speaksHere.value = true
    if (kind.paid) await startAudio()
    else want({ code: 'user_open_wheat' })
  })

  /** Shows a comment to all; it comes back by the socket. Resolves whether it was taken. */
  async function commentAdd({ text, picture }: Written) {
    const comment = { room_num: roomId, text, images: picture }
    const { code, msg } = await buy(comment, (comment) => direct('soundroom/addcomment', 'post', comment))
    if (code !== 1) showToast(msg)
    return code === 1
  }

  /** Hears the room, or the one in which it hears another room, too. */
  const listen = (audioRoom = String(roomId)) =>
    sound.enter(audioRoleOf(kind.template_id, role.value), audioRoom)

  // Coming and going.
  let statistical_id: number | '' = ''
  async function statistical() {
    const { code, data } = await direct('soundroom/statisticaltime', kind.timed!, {
      id: statistical_id,
      room_num: roomId,
    })
    if (code === 1) statistical_id = data
  }
  /** Without a number, this would begin another stay. */
  const endStay = () => void (statistical_id && statistical())

  const getRoomInfo = untilAnswered(async () => {
    const room = await dataOrTell($http('soundroom/getroominfo', 'get', { room_id: roomId }))
    if (!room) closeRoom()
    // What the socket has told meanwhile is newer.
    else roomInfo.value ??= room
  })
  // Whoever is banned or signed out meanwhile finds no way back, and has to hear of it.
  watch(socket.connected, (connected) => {
    if (!connected) void getRoomInfo()
  })

  function enter() {
    if (!hasLogin.value) return void visit('/pages/login/login')
    if (!roomId) return showToast('缺少房间信息!')
    void getRoomInfo()
    if (kind.timed) void statistical()
    socket.open()
    if (!kind.silent) listen()
  }
  enter()

  /** Leaves by closing the page, also when another one lies over it. */
  const closeRoom = () => closePage(page)
  if (kind.endsHidden) onPageHide(closeRoom)

  const hasLeft = ref(false)
  /** Leaves the room but not the page, where nothing more is heard. */
  function closeSocket() {
    hasLeft.value = true
    socket.send({ code: 'leave_room' })
    socket.close()
    commentList.value = []
  }
  if (kind.leftHidden) onPageHide(closeSocket)

  // Until then the socket is open.
  onBeforeUnmount(() => {
    socket.send({ code: 'leave_room' })
    endStay()
    // Another room may have been opened meanwhile.
    const { stored, endsHidden } = kind
    if (stored && endsHidden && readStored(stored)?.room_num === roomId) removeStored(stored)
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
    receivers: createReceivers(manageWheatInfo, roomData),
    commentList,
    volumes,
    listen,
    /** Of the colour that this stay has. */
    randIndex: Math.floor(Math.random() * randcolor.length),
    connected: socket.connected,
    /** Hears each frame of the socket. */
    onFrame: frames.on,

    ownPlace,
    wheatChange: (use_wheat: number) => want({ code: 'user_wheat', use_wheat }),
    manageWheat() {
      if (isStaff.value) want({ code: 'manage_wheat' })
      else showToast(noRight)
    },
    leaveWheat: () => want({ code: 'user_leave_wheat' }),
    is_microphone,
    openMicoff,
    /** Runs when the user has too little money to speak. */
    onTooPoor: refusals.on,

    commentAdd,

    // What staff alone may do; the server sees to that.
    /** Forbids somebody to speak who is allowed to now, or the reverse. */
    noSpeaking: (waste_id: number, allowSpeak: boolean) =>
      dataOrTell(direct('soundroom/speak', 'get', { room_id: roomId, type: allowSpeak ? 0 : 1, waste_id })),
    downWheat: (waste_id: number) => want({ code: 'down_wheat', waste_id }),
    proposeRoom: (waste_id: number) => want({ code: 'kick_out_room', waste_id }),
    debarRoom: (waste_id: number) =>
      dataOrTell(direct('soundroom/debar', 'get', { room_id: roomId, waste_id })),

    /** Records how long the user has been here so far. */
    endStay,
    closeRoom,
    /** The page is open, but no longer in the room. */
    hasLeft,
    /** Leaves the room for a chat with customer service. */
    async chatkefu() {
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
  // Orders and songs offer the same numbers as gifts.
  useGiftCount()
  return room
}

/** The room of the page that a component belongs to. */
export function useRoom() {
  const room = inject(roomKey)
  if (!room) throw new Error('Only the page of a room has one')
  return room
}
