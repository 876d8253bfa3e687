import type { PushMessage } from '#contract/push'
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

/** Hears every message for this phone. The service keeps those that come while the phone is offline. */
export function onPush(hook: (message: PushMessage) => void) {
  const line = useSocket<number, PushMessage>({
    address: () => `${appServer.replace(/^http/, 'ws')}/push?cid=${pushClientId()}`,
    heard(message) {
      hook(message)
      // The number tells the service that it has arrived.
      line.send(message.id)
    },
  })
  line.open()
}
