import { ask } from '@/kit/messages'
import { silence } from '@/kit/player'
import { onStoredElsewhere, writeStored } from '@/kit/storage'
import { shallowReactive } from 'vue'

// What the phone as a whole speaks into and hears, whichever pages are open. It is in one voice room and in one call at
// a time. While there is a call, the room neither hears the phone nor is heard there.

/** A page that is in a call or in a voice room. */
export interface Stay {
  kind: 'call' | 'room'
  /** Ends it, as the phone begins another one of its kind. */
  giveWay: () => void
}

const stays = shallowReactive<Partial<Record<Stay['kind'], Stay>>>({})

// The same phone may be open in another window, where others would hear what is said here.
onStoredElsewhere('sound_taken', () => Object.values(stays).forEach(({ giveWay }) => giveWay()))

export const hasSound = (stay: Stay) => (stays.call ?? stays.room) === stay

export function takeSound(stay: Stay) {
  const former = stays[stay.kind]
  if (former === stay) return
  silence()
  stays[stay.kind] = stay
  writeStored('sound_taken', Date.now())
  former?.giveWay()
}

export function releaseSound(stay: Stay) {
  if (stays[stay.kind] === stay) delete stays[stay.kind]
}

export const askToHangUp = () => ask({ content: '关闭语音房间将中断通话,是否继续?' })
