import type { AudioAnswer } from '#contract/audio'
import { audioChannelOf, sounds } from '../audio/hearers'
import type { Hub, Sound } from '../audio/hub'
import { isTicket } from '../audio/tickets'
import { now } from '../clock'
import type { Database } from '../database'
import { logError } from '../log'
import { send } from '../phones/lines'
import { placeIn } from '../rules/audio'
import type { Admission, Caller } from './lines'

/** By then any phone within reach has its sound, in milliseconds. */
const PATIENCE = 10_000
const SILENT =
  'A phone gets no sound. AUDIO_ADDRESS must be the IP address by which phones reach this server, and UDP be let through.'

/** Phones try again and again, and the setting stays the same. */
let isTold = false

/** Admits phones to an audio room at `/audio?roomId=…&userId=…&userSig=…`. */
export function admitToAudio(db: Database, hub: Hub, { path, query, user }: Caller): Admission | undefined {
  if (path !== '/audio' || !user) return
  const [room, userId, userSig] = ['roomId', 'userId', 'userSig'].map((name) => query.get(name) ?? '')
  const place = placeIn(db, user, room!)
  if (!place?.isThere || !isTicket({ db, now: now() }, userSig!, userId!, room!)) return

  let sound: Sound | undefined
  const patience = setTimeout(() => {
    if (!sound || sound.isConnected() || isTold) return
    isTold = true
    logError(SILENT)
  }, PATIENCE).unref()
  return {
    channel: audioChannelOf(room!),
    opened(line) {
      sound = hub.admit({ room: room!, userId: userId!, ...place, tell: (frame) => send(line, frame) })
      sounds.set(line, sound)
    },
    heard: (_, text) => sound?.answered((JSON.parse(text) as AudioAnswer).answer),
    closed() {
      clearTimeout(patience)
      sound?.leave()
    },
  }
}
