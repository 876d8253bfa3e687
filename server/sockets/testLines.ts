import { once } from 'node:events'
import type { Server } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterEach } from 'vitest'
import { WebSocket } from 'ws'

// For tests of sockets.

const closing: (() => unknown)[] = []
afterEach(() => Promise.all(closing.splice(0).map((close) => close())))

/** Lets a test open lines on a socket server, as pages do. */
export async function listenOn<Frame>(server: Server) {
  server.listen(0)
  await once(server, 'listening')
  const { port } = server.address() as AddressInfo
  closing.push(() => new Promise((resolve) => server.close(resolve)))

  /** Opens a line and keeps what it hears. */
  async function open(query: Record<string, string>, origin = 'http://localhost', path = '/') {
    const line = new WebSocket(`ws://localhost:${port}${path}?${new URLSearchParams(query)}`, { origin })
    closing.push(() => line.terminate())
    const frames: Frame[] = []
    // An empty text only says that the line is alive.
    line.on('message', (data) => String(data) && frames.push(JSON.parse(String(data)) as Frame))
    await Promise.race([once(line, 'open'), once(line, 'error').then(([failure]) => Promise.reject(failure))])
    const ended = new Promise((resolve) => line.once('close', resolve))
    /** Waits until the server has handled all that was sent before, or has ended the line. */
    const settled = async () => {
      line.ping()
      await Promise.race([once(line, 'pong'), ended])
    }
    return { line, frames, settled }
  }
  return { port, open }
}
