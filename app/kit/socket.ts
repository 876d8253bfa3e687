import { useEventListener, useIntervalFn, useTimeoutFn } from '@vueuse/core'
import { onScopeDispose, readonly, ref, watch } from 'vue'
import { device } from './device'

interface SocketOptions<Sent, Heard> {
  /** Asked anew for each connection. */
  address: () => string
  /** Sent again and again while the line is open. */
  heartbeat: { frame: Sent; every: number }
  /** Each time the line has opened, to fetch what was missed before. When that fails, the line opens anew. */
  opened: () => Promise<unknown>
  heard: (frame: Heard) => void
}

/**
 * A line to a server that carries JSON frames. From `open` to `close` it comes back by itself whenever it is
 * lost. It closes with the component that made it.
 */
export function useSocket<Sent extends object, Heard>(options: SocketOptions<Sent, Heard>) {
  const connected = ref(false)
  let wanted = false
  let line: WebSocket | undefined
  let failures = 0

  const heart = useIntervalFn(() => send(options.heartbeat.frame), options.heartbeat.every, {
    immediate: false,
  })
  /** Soon at first, then less and less often. */
  const retry = useTimeoutFn(connect, () => Math.min(500 * 2 ** failures, 4000), { immediate: false })

  function connect() {
    if (line || !wanted || !device.network) return
    const opening = new WebSocket(options.address())
    line = opening
    opening.onopen = () => {
      if (line !== opening) return opening.close()
      connected.value = true
      heart.resume()
      options.opened().then(
        () => (failures = 0),
        () => opening.close(),
      )
    }
    opening.onmessage = ({ data }: MessageEvent<string>) => {
      const frame = parse(data) as Heard | undefined
      if (frame && line === opening) options.heard(frame)
    }
    opening.onclose = () => {
      if (line !== opening) return
      hangUp()
      failures++
      retry.start()
    }
  }

  function hangUp() {
    const closing = line
    line = undefined
    connected.value = false
    heart.pause()
    // Browsers complain about a line that is closed before it has opened; that one closes when it has.
    if (closing?.readyState !== WebSocket.CONNECTING) closing?.close()
  }

  function open() {
    wanted = true
    failures = 0
    connect()
  }

  function close() {
    wanted = false
    retry.stop()
    hangUp()
  }

  /** Answers false when there is no line to send on. */
  function send(frame: Sent) {
    if (!connected.value) return false
    line!.send(JSON.stringify(frame))
    return true
  }

  watch(
    () => device.network,
    (network) => (network ? connect() : hangUp()),
  )
  // A line may outlive its network and never carry anything again.
  useEventListener('online', () => {
    hangUp()
    connect()
  })
  onScopeDispose(close)
  return { connected: readonly(connected), open, close, send }
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    // Not a frame.
    return undefined
  }
}
