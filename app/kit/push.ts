import type { PushMessage, News } from '#contract/push'
import { appServer } from '@/settings'
import { phoneName } from './phone'
import { useSocket } from './socket'

const key = `wenlo/${phoneName}/push_clientid`

/**
 * The name of this installation at the push service. Whoever knows it can read along, so it is as long as a key.
 */
export function pushClientId() {
  const known = localStorage.getItem(key)
  if (known) return known
  const made = crypto.getRandomValues(new Uint32Array(4)).join('-')
  localStorage.setItem(key, made)
  return made
}

interface PushOptions {
  /** Each time the phone can be reached, to tell the app's server its client id. Tried again when it fails. */
  reachable: () => Promise<unknown>
  heard: (message: PushMessage | News) => void
}

/** Hears every message for this phone. The service keeps the notices that come while the phone is offline. */
export function usePush({ reachable, heard }: PushOptions) {
  const line = useSocket<number, PushMessage | News>({
    address: () => `${appServer.replace(/^http/, 'ws')}/push?cid=${pushClientId()}`,
    opened: reachable,
    heard(message) {
      heard(message)
      // The number tells the service that it has arrived.
      if (message.type === 'receive') line.send(message.id)
    },
  })

  /** Whatever is still sent to the old client id reaches nobody. */
  function leave() {
    line.close()
    localStorage.removeItem(key)
  }
  return { open: line.open, leave }
}
