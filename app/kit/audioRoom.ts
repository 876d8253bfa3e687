import { useWakeLock } from '@vueuse/core'
import { computed, onScopeDispose, ref, watch } from 'vue'
import type { AudioAnswer, AudioFrame, Volume } from '#contract/audio'
import { showToast } from './messages'
import { useSocket } from './socket'
import { writeStored } from './storage'

declare module './storage' {
  interface StoredRecords {
    /** When a window of this phone has last begun to use its sound. Another one has the same microphone. */
    sound_taken: number
  }
}

interface AudioRoom {
  /** The audio socket with the ticket for one room. Asked anew for each connection. */
  address: () => string
  /** Who speaks and how loud, this user too, about every 300 ms while anybody does. */
  volumes: (volumes: Volume[]) => void
  /** Runs each second while the two of a call hear each other, with how many such seconds there were. */
  talked?: (seconds: number) => void
}

/** How many recordings go on. What is recorded is for nobody in a room, and holds nothing of what is said there. */
const recordings = ref(0)

/** Keeps what this phone records apart from the calls and rooms that it takes part in. */
export async function outsideRooms<Recorded>(record: () => Promise<Recorded>) {
  recordings.value++
  writeStored('sound_taken', Date.now())
  try {
    return await record()
  } finally {
    recordings.value--
  }
}

/**
 * The sound of a call or of a voice room. From `enter` to `leave` this phone hears everybody who talks there, and
 * from `openMicrophone` to `closeMicrophone` everybody hears it. Both end with the component that made it.
 */
export function useAudioRoom({ address, volumes, talked }: AudioRoom) {
  let connection: RTCPeerConnection | undefined
  let microphone: MediaStreamTrack | undefined
  let asked = 0
  /** Others hear silence. It still arrives, and tells the server that this phone is there. */
  const muted = ref(false)
  const isSilent = computed(() => muted.value || recordings.value > 0)
  const players = new Set<HTMLAudioElement>()
  /** The earpiece of the phone, where the browser lets a page choose it. Those of Android don't. */
  const earpiece = ref<string>()
  const loud = ref(true)
  const { request: keepOn, release: letSleep } = useWakeLock()

  const line = useSocket<AudioAnswer, AudioFrame>({
    address,
    heard(frame) {
      if ('offer' in frame) void connect(frame.offer)
      else if ('volumes' in frame) volumes(frame.volumes)
      else talked?.(frame.talked)
    },
  })

  /** Each time the line opens anew, the server offers a new connection. */
  async function connect(offer: string) {
    disconnect()
    const opening = new RTCPeerConnection()
    connection = opening
    opening.ontrack = ({ track }) => {
      // Places where nobody has talked yet need no player.
      track.onunmute = () => play(track)
    }
    opening.onconnectionstatechange = () => {
      // The network has changed under it. A new line brings a new offer.
      if (opening.connectionState !== 'failed' || connection !== opening) return
      line.close()
      line.open()
    }
    try {
      await accept(opening, offer)
    } catch (failure) {
      // Whoever leaves at once closes the connection while it is being opened.
      if (connection === opening) throw failure
    }
  }

  async function accept(opening: RTCPeerConnection, offer: string) {
    await opening.setRemoteDescription({ type: 'offer', sdp: offer })
    // The first place in the offer is for this phone's own voice.
    opening.getTransceivers()[0]!.direction = 'sendrecv'
    await speakInto(opening)
    await opening.setLocalDescription()
    if (connection === opening) line.send({ answer: opening.localDescription!.sdp })
  }

  function disconnect() {
    connection?.close()
    connection = undefined
    for (const player of players) player.srcObject = null
    players.clear()
  }

  function play(track: MediaStreamTrack) {
    track.onunmute = null
    const player = new Audio()
    player.muted = recordings.value > 0
    players.add(player)
    chooseSpeaker(player)
    player.srcObject = new MediaStream([track])
    void start(player)
  }

  function chooseSpeaker(player: HTMLAudioElement) {
    if (earpiece.value) void player.setSinkId?.(loud.value ? '' : earpiece.value)
  }
  watch(loud, () => players.forEach(chooseSpeaker))

  /** Browsers name the places for sound only to pages that may use the microphone. */
  async function findEarpiece() {
    if (!('setSinkId' in HTMLMediaElement.prototype)) return
    const devices = await navigator.mediaDevices.enumerateDevices()
    earpiece.value = devices.find(
      ({ kind, label }) => kind === 'audiooutput' && /earpiece|receiver|听筒/i.test(label),
    )?.deviceId
  }

  /** After a reload browsers keep silent until the user has touched the page. */
  async function start(player: HTMLAudioElement) {
    try {
      await player.play()
    } catch (failure) {
      if ((failure as DOMException).name !== 'NotAllowedError') return
      addEventListener('pointerup', () => players.has(player) && start(player), { once: true })
    }
  }

  /** Does nothing before the offer is there, which asks for it again. */
  const speakInto = (connection?: RTCPeerConnection) =>
    connection?.getTransceivers()[0]?.sender.replaceTrack(microphone ?? null)

  watch(
    [recordings, muted],
    () => {
      for (const player of players) player.muted = recordings.value > 0
      if (microphone) microphone.enabled = !isSilent.value
    },
    { flush: 'sync' },
  )

  /** Answers false when the browser gives no microphone, or too late. */
  async function openMicrophone() {
    closeMicrophone()
    const request = asked
    const stream = await navigator.mediaDevices?.getUserMedia({ audio: true }).catch(() => undefined)
    const [track] = stream?.getAudioTracks() ?? []
    if (request !== asked) track?.stop()
    if (!track || request !== asked) return false
    microphone = track
    track.enabled = !isSilent.value
    void findEarpiece()
    await speakInto(connection)
    return true
  }

  function closeMicrophone() {
    asked++
    microphone?.stop()
    microphone = undefined
    void speakInto(connection)
  }

  /** Also from one room into another. An open microphone comes along. */
  function enter() {
    leave()
    if (!('RTCPeerConnection' in window)) return showToast('当前浏览器不支持语音，请换一个浏览器')
    line.open()
    // A phone that fell asleep by itself would end the talk. One that is low on power may refuse.
    keepOn('screen').catch(() => undefined)
  }

  function leave() {
    line.close()
    disconnect()
    void letSleep()
  }

  onScopeDispose(() => {
    closeMicrophone()
    leave()
  })
  return {
    connected: line.connected,
    enter,
    leave,
    openMicrophone,
    closeMicrophone,
    muted,
    /** Whether others can be heard by the earpiece, too: while `loud` is false. */
    hasEarpiece: computed(() => !!earpiece.value),
    loud,
  }
}
