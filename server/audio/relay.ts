import { networkInterfaces } from 'node:os'
import { Audio, PeerConnection, RtcpReceivingSession, type Track } from 'node-datachannel'
import { attempt } from '../log'
import { type Hub, type Phone, SILENCE, VOLUMES_EVERY } from './hub'

/** Ten seats and the host. */
const VOICES = 11
/** Opus knows none shorter than 2.5 ms. Whoever sends more packets between two reports only wants to flood the room. */
const PACKETS = VOLUMES_EVERY / 2.5
const GONE = SILENCE * 1000
const OPUS = 111
const LEVEL = 'urn:ietf:params:rtp-hdrext:ssrc-audio-level'

interface Member extends Phone {
  connection: PeerConnection
  /** Kept here although nobody reads it: with the object its `onMessage` would be collected too. */
  mouth: Track
  ears: Track[]
  voice?: Voice
  /** How many packets have come since the last report, and when the latest did. */
  sent: number
  sentAt: number
}

/** One of the voices that a room hears at once: its packets go on under its own number, whoever talks. */
interface Voice {
  place: number
  speaker?: Member
  loudest: number
  heardAt: number
  sequence: number
  timestamp: number
  /** What is added to the speaker's own counts so that they continue those of the speaker before. */
  shift: { sequence: number; timestamp: number }
}

interface Room {
  members: Set<Member>
  voices: Voice[]
}

interface Reached {
  /** Where it listens. Everywhere, if it isn't said; then browsers on this machine find it without a network, too. */
  host?: string
  /** Behind a router or in a container a machine doesn't know by which address phones reach it. */
  address?: string
  /** One UDP port for all phones, where not every port is open. */
  port?: number
}

const LOOPBACK = '127.0.0.1'

/** Whether this machine has an address in a network. Those that begin with fe80 hold on one cable only. */
const isOnline = () =>
  Object.values(networkInterfaces()).some((addresses) =>
    addresses?.some(({ internal, address }) => !internal && !address.startsWith('fe80')),
  )

/** Adds this machine's own address, the last to be tried. The library never does, and some browsers never try it. */
const withLoopback = (sdp: string) =>
  sdp.replace(/a=candidate:.* (\d+) typ host\r\n/, `$&a=candidate:0 1 UDP 1 ${LOOPBACK} $1 typ host\r\n`)

/**
 * Passes voices on inside this server. Each phone has one connection to it, with a place for every voice, so
 * that nothing is negotiated again when people come, go or take turns. Packets are never decoded.
 */
export function createRelay({ host, address, port }: Reached = {}): Hub {
  const rooms = new Map<string, Room>()

  setInterval(() => {
    for (const room of rooms.values()) attempt(() => report(room))
  }, VOLUMES_EVERY).unref()

  return {
    admit(phone) {
      const bindAddress = host ?? (isOnline() ? undefined : LOOPBACK)
      const connection = new PeerConnection(phone.userId, {
        iceServers: [],
        bindAddress,
        ...(port && { enableIceUdpMux: true, portRangeBegin: port, portRangeEnd: port }),
        disableAutoNegotiation: true,
      })
      const microphone = new Audio('microphone', 'RecvOnly')
      microphone.addOpusCodec(OPUS, 'minptime=10;useinbandfec=1;usedtx=1')
      microphone.parseSdpLine(`a=extmap:1 ${LEVEL}`)
      const mouth = connection.addTrack(microphone)
      mouth.setMediaHandler(new RtcpReceivingSession())

      const ears = Array.from({ length: VOICES }, (_, place) => {
        const voice = new Audio(`voice${place}`, 'SendOnly')
        voice.addOpusCodec(OPUS, 'minptime=10;useinbandfec=1')
        voice.addSSRC(place + 1, `voice${place}`, `voice${place}`, `voice${place}`)
        return connection.addTrack(voice)
      })

      const room = rooms.get(phone.room) ?? {
        members: new Set(),
        voices: Array.from({ length: VOICES }, emptyVoice),
      }
      rooms.set(phone.room, room)
      const member: Member = { ...phone, connection, mouth, ears, sent: 0, sentAt: -GONE }
      room.members.add(member)
      function offer() {
        const { sdp } = connection.localDescription()!
        if (address) phone.tell({ offer: sdp.replace(/(a=candidate:\S+ 1 UDP \d+ )\S+/g, `$1${address}`) })
        else phone.tell({ offer: bindAddress ? sdp : withLoopback(sdp) })
      }
      // An error that leaves one of these would end the whole server: the library doesn't catch any.
      mouth.onMessage((packet) => attempt(() => pass(room, member, packet)))
      connection.onGatheringStateChange((state) => {
        if (state === 'complete') attempt(offer)
      })
      connection.setLocalDescription('offer')

      return {
        answered: (sdp) => connection.setRemoteDescription(sdp, 'answer'),
        isConnected: () => connection.state() === 'connected',
        isHeard: () => performance.now() - member.sentAt < GONE,
        leave() {
          room.members.delete(member)
          if (member.voice) member.voice.speaker = undefined
          if (!room.members.size) rooms.delete(phone.room)
          // The library never frees a track that is still open.
          for (const track of [mouth, ...ears]) track.close()
          connection.close()
        },
      }
    },
  }
}

function emptyVoice(_: unknown, place: number): Voice {
  return { place, loudest: 0, heardAt: 0, sequence: 0, timestamp: 0, shift: { sequence: 0, timestamp: 0 } }
}

/** Passes one packet on to everybody else in the room. */
function pass(room: Room, speaker: Member, packet: Buffer) {
  if (++speaker.sent > PACKETS || packet.length < 12 || (packet[1]! & 0x7f) !== OPUS) return
  speaker.sentAt = performance.now()
  const voice = speaker.voice ?? giveVoice(room, speaker, packet)
  if (!voice) return

  voice.heardAt = performance.now()
  voice.loudest = Math.max(voice.loudest, volumeOf(packet))
  voice.sequence = (packet.readUInt16BE(2) + voice.shift.sequence) & 0xffff
  voice.timestamp = (packet.readUInt32BE(4) + voice.shift.timestamp) >>> 0
  packet.writeUInt16BE(voice.sequence, 2)
  packet.writeUInt32BE(voice.timestamp, 4)
  packet.writeUInt32BE(voice.place + 1, 8)
  for (const member of room.members) {
    const ear = member.ears[voice.place]!
    if (member !== speaker && ear.isOpen()) ear.sendMessageBinary(packet)
  }
}

function giveVoice(room: Room, speaker: Member, packet: Buffer) {
  // Whoever talks into several phones still has one voice, and leaves the others to the others.
  const own = room.voices.find((voice) => voice.speaker?.userId === speaker.userId)
  const voice = own ?? room.voices.find(({ speaker }) => !speaker)
  if (!voice || !speaker.mayTalk()) return
  if (own) own.speaker!.voice = undefined
  const pause = voice.heardAt ? (performance.now() - voice.heardAt) * 48 : 0
  voice.shift = {
    sequence: voice.sequence + 1 - packet.readUInt16BE(2),
    timestamp: voice.timestamp + pause - packet.readUInt32BE(4),
  }
  voice.speaker = speaker
  speaker.voice = voice
  return voice
}

/** Tells everybody who speaks, and takes the voice from those who have stopped or may not talk any more. */
function report({ members, voices }: Room) {
  const volumes = voices.flatMap(({ speaker, loudest }) =>
    speaker && loudest ? [{ userId: speaker.userId, volume: loudest }] : [],
  )
  for (const voice of voices) {
    voice.loudest = 0
    const { speaker } = voice
    if (!speaker || (performance.now() - voice.heardAt < GONE && speaker.mayTalk())) continue
    speaker.voice = undefined
    voice.speaker = undefined
  }
  for (const member of members) {
    member.sent = 0
    if (volumes.length) member.tell({ volumes })
  }
}

/** Phones write into each packet how far below the loudest possible sound it is, in decibels (RFC 6464). */
function volumeOf(packet: Buffer) {
  // The relay offers no other extension, so the level comes first: 0xBEDE, the length, its number 1, itself.
  const at = 12 + (packet[0]! & 15) * 4
  if (packet.length < at + 6 || packet.readUInt16BE(at) !== 0xbede || packet[at + 4]! >> 4 !== 1) return 0
  // Below −60 dB there is only the noise of the room.
  return Math.max(0, Math.round((60 - (packet[at + 5]! & 127)) / 0.6))
}
