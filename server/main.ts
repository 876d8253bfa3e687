import { rmSync } from 'node:fs'
import type { RequestListener } from 'node:http'
import { createServer as createNetServer, type Server as NetServer } from 'node:net'
import { join } from 'node:path'
import { getRequestListener } from '@hono/node-server'
import type { Hono } from 'hono'
import { createApp } from './app'
import { createJanus } from './audio/janus'
import { createRelay } from './audio/relay'
import { moveClock } from './clock'
import { gather, lockFolder, openDatabase, transact, whyUnusable } from './database'
import { readFact } from './facts'
import { attempt, logRequest } from './log'
import { arriving } from './media/folders'
import { builtPages, changingPages } from './pages'
import { missSitters } from './rules/room/roomPeople'
import { seed } from './seed/seed'
import { settings } from './settings'
import { admitToAudio } from './sockets/audio'
import { chatSocket } from './sockets/chatSocket'
import { acceptLines } from './sockets/lines'
import { admitToPush } from './sockets/push'
import { roomSocket } from './sockets/roomSocket'
import { keepUp } from './upkeep'
import { createWebServer } from './webServer'

const { host, port, chatPort, roomPort, audioServer, audioSecret, audioAddress, audioPort } = settings

lockData()
// An older version may still be running. Its ports tell before its database changes under it.
for (const [used, setting] of [
  [port, 'PORT'],
  [chatPort, 'CHAT_PORT'],
  [roomPort, 'ROOM_PORT'],
] as const) {
  const turnAway = createNetServer((socket) => socket.destroy())
  for (const probe of await listen(turnAway, used, setting)) probe.close()
}

const db = openWorld(join(settings.dataFolder, 'wenlo.db'))
process.once('exit', () => attempt(() => gather(db)))
// A terminal tells both this process and the one that has started it, which passes it on.
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) process.on(signal, () => process.exit())
// What the last server was still receiving.
rmSync(arriving, { recursive: true, force: true })
// Before anybody is back.
keepUp(db)
transact(db, missSitters)
setInterval(() => keepUp(db), 1000)

const server = openWebServer()
if (process.argv.includes('--dev')) {
  const { pages, middleware } = await changingPages(server)
  const answer = answerWith(pages)
  server.on('request', (request, response) => middleware(request, response, () => answer(request, response)))
} else {
  server.on('request', answerWith(builtPages()))
}

const hub = audioServer
  ? createJanus(audioServer, audioSecret)
  : // Not every browser speaks to this machine by its loopback. Whoever has no ticket gets no answer anywhere.
    createRelay({ host: host === 'localhost' ? undefined : host, address: audioAddress, port: audioPort })
acceptLines(db, (caller) => admitToPush(db, caller) ?? admitToAudio(db, hub, caller), server)
await listen(server, port, 'PORT')
await listen(chatSocket(db), chatPort, 'CHAT_PORT')
await listen(roomSocket(db), roomPort, 'ROOM_PORT')
console.log(`Wenlo交友 is ready: ${settings.certificate ? 'https' : 'http'}://localhost:${port}/desk/`)

function lockData() {
  const { dataFolder } = settings
  try {
    if (lockFolder(dataFolder)) return
  } catch (error) {
    giveUp(`${dataFolder} can't be used: ${whyUnusable(error)}`)
  }
  giveUp(`Wenlo交友 is running already, on ${dataFolder}. A second one needs another DATA_FOLDER and PORT.`)
}

function openWorld(file: string) {
  try {
    const db = openDatabase(file)
    seed(db)
    moveClock(readFact(db, 'clock_ahead', 0))
    return db
  } catch (error) {
    return giveUp(`${file} can't be used: ${whyUnusable(error)}`)
  }
}

function openWebServer() {
  try {
    return createWebServer()
  } catch (error) {
    return giveUp(`CERTIFICATE and CERTIFICATE_KEY can't be used: ${(error as Error).message}`)
  }
}

function giveUp(message: string): never {
  console.error(message)
  process.exit(1)
}

/** Answers the servers that listen: one for each address of this machine. */
async function listen(server: NetServer, port: number, setting: string) {
  if (!(port > 0 && port < 65_536 && Number.isInteger(port)))
    giveUp(`${setting} must be a number from 1 to 65535, not ${port}.`)
  const isLocal = settings.host === 'localhost'
  await open(server, isLocal ? '127.0.0.1' : settings.host)
  if (!isLocal) return [server]
  // Browsers know this machine by two addresses, and a server listens at one.
  const other = createNetServer((socket) => server.emit('connection', socket))
  await open(other, '::1')
  return [server, other]

  function open(server: NetServer, host: string) {
    return new Promise<void>((resolve) => {
      server.once('error', ({ code, message }: NodeJS.ErrnoException) => {
        // Not every machine speaks IPv6.
        if (host === '::1' && code !== 'EADDRINUSE') return resolve()
        giveUp(
          code === 'EADDRINUSE'
            ? `Port ${port} is in use already, perhaps by another Wenlo交友. Set ${setting} to a free one.`
            : `The server can't listen at HOST=${host}: ${message}`,
        )
      })
      server.listen(port, host, resolve)
    })
  }
}

function answerWith(pages: Hono): RequestListener {
  const answer = getRequestListener(createApp(db, pages).fetch)
  return (request, response) => {
    logRequest(request, response)
    void answer(request, response)
  }
}
