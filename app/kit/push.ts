import type { PushMessage } from '#contract/push'
import { appServer } from '@/settings'
import { useWebSocket } from '@vueuse/core'
import { device } from './device'
import { phoneName } from './phone'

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
  const address = `${appServer.replace(/^http/, 'ws')}/push?cid=${pushClientId()}`
  useWebSocket<string>(() => (device.network ? address : undefined), {
    autoReconnect: { delay: 3000 },
    onMessage(line, { data }: MessageEvent<string>) {
      const message = JSON.parse(data) as PushMessage
      hook(message)
      line.send(String(message.id))
    },
  })
}
