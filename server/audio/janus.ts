import { randomUUID } from 'node:crypto'
import { setTimeout } from 'node:timers/promises'
import { WebSocket } from 'ws'
import { attempt, logError } from '../log'
import { type Hub, type Phone, VOLUMES_EVERY } from './hub'

interface Letter {
  janus: string
  transaction?: string
  sender?: number
  receiving?: boolean
  data?: { id: number }
  jsep?: { type: string; sdp: string }
  plugindata?: { data: Record<string, unknown> }
  error?: { reason: string }
}

interface Member extends Phone {
  handle: number
  id: string
  connected: boolean
  /** Packets come from the phone, as far as the audio server has told. */
  sends: boolean
  may: boolean
  talks: boolean
}

/** After so many milliseconds an audio server that has gone is looked for again. */
const PAUSE = 2000

/**
 * Lets a Janus server mix each room into one sound. Phones get its offers through this server and exchange only
 * sound with it, so its own interface stays closed to them.
 */
export function createJanus(address: string, secret: string): Hub {
  const members = new Map<string, Member>()
  const waiting = new Map<string, { resolve: (letter: Letter) => void; reject: (failure: Error) => void }>()
  let line: WebSocket
  let session = connect()

  /** Opens a session, as soon as the audio server is there. */
  function connect(): Promise<number> {
    line = new WebSocket(address, 'janus-protocol')
    line.on('message', (data) => hear(JSON.parse(String(data)) as Letter))
    line.on('error', logError)
    return new Promise((resolve) => {
      line.on('open', () => inBackground(async () => resolve((await ask({ janus: 'create' })).data!.id)))
      line.on('close', () => {
        // With its session all places are gone. Phones notice that their sound has ended, and enter again.
        members.clear()
        for (const { reject } of waiting.values()) reject(new Error('The audio server has gone'))
        waiting.clear()
        session = setTimeout(PAUSE, undefined, { ref: false }).then(connect)
        resolve(session)
      })
    })
  }

  function hear(letter: Letter) {
    const asked = waiting.get(letter.transaction ?? '')
    // The answer proper to a message follows the word that it has arrived.
    if (asked && letter.janus !== 'ack') {
      waiting.delete(letter.transaction!)
      const failure = letter.error?.reason ?? letter.plugindata?.data.error
      return failure ? asked.reject(new Error(String(failure))) : asked.resolve(letter)
    }
    const { audiobridge, id } = letter.plugindata?.data ?? {}
    const speaker = members.get(String(id))
    if (speaker && audiobridge === 'talking') speaker.talks = true
    if (speaker && audiobridge === 'stopped-talking') speaker.talks = false
    const sender = [...members.values()].find(({ handle }) => handle === letter.sender)
    if (!sender) return
    if (letter.janus === 'webrtcup') sender.connected = true
    if (letter.janus === 'hangup') sender.connected = false
    // A microphone that is closed falls silent without another word.
    if (letter.janus === 'media') sender.sends = !!letter.receiving
    if (!sender.sends) sender.talks = false
  }

  function ask(letter: object) {
    const transaction = randomUUID()
    line.send(JSON.stringify({ transaction, apisecret: secret, ...letter }))
    return new Promise<Letter>((resolve, reject) => waiting.set(transaction, { resolve, reject }))
  }

  const say = async (handle: number, body: object, jsep?: object) =>
    ask({ janus: 'message', session_id: await session, handle_id: handle, body, jsep })

  /** Takes a step that nobody waits for. Its failure, such as a phone's senseless answer, must not end this server. */
  function inBackground(step: () => Promise<unknown>) {
    void step().catch(logError)
  }

  // A session that says nothing for a minute ends.
  const keepAlive = async () => ask({ janus: 'keepalive', session_id: await session })
  setInterval(() => inBackground(keepAlive), 25_000).unref()
  setInterval(() => attempt(report), VOLUMES_EVERY).unref()

  /** Tells everybody who talks, and silences those who may not talk any more. */
  function report() {
    const rooms = new Map<string, Member[]>()
    for (const member of members.values()) rooms.set(member.room, [...(rooms.get(member.room) ?? []), member])
    for (const room of rooms.values()) {
      // This server tells only who talks, not how loud.
      const volumes = room.filter(({ talks }) => talks).map(({ userId }) => ({ userId, volume: 50 }))
      for (const member of room) {
        if (volumes.length) member.tell({ volumes })
        const may = member.mayTalk()
        if (may !== member.may) inBackground(() => say(member.handle, { request: 'configure', muted: !may }))
        member.may = may
      }
    }
  }

  async function enter(phone: Phone) {
    const plugin = 'janus.plugin.audiobridge'
    const { data } = await ask({ janus: 'attach', session_id: await session, plugin })
    const member: Member = {
      ...phone,
      handle: data!.id,
      id: randomUUID(),
      connected: false,
      sends: false,
      may: phone.mayTalk(),
      talks: false,
    }
    const room = {
      room: phone.room,
      sampling_rate: 48_000,
      audiolevel_event: true,
      audio_active_packets: 15,
      audio_level_average: 50,
    }
    await say(member.handle, { request: 'create', ...room }).catch((failure: Error) => {
      if (!failure.message.includes('already exists')) throw failure
    })
    members.set(member.id, member)
    const join = {
      request: 'join',
      room: phone.room,
      id: member.id,
      muted: !member.may,
      generate_offer: true,
    }
    const { jsep } = await say(member.handle, join)
    phone.tell({ offer: jsep!.sdp })
    return member
  }

  return {
    admit(phone) {
      let member: Member | undefined
      const entered = enter(phone)
      inBackground(async () => (member = await entered))
      return {
        isConnected: () => !!member?.connected && members.has(member.id),
        isHeard: () => !!member?.connected && member.sends && members.has(member.id),
        answered: (sdp) =>
          inBackground(async () =>
            say((await entered).handle, { request: 'configure' }, { type: 'answer', sdp }),
          ),
        leave: () =>
          inBackground(async () => {
            const { handle, id } = await entered
            if (members.delete(id))
              await ask({ janus: 'detach', session_id: await session, handle_id: handle })
          }),
      }
    },
  }
}
