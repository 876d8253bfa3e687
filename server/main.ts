import { createServer, type RequestListener, type Server } from 'node:http'
import { join } from 'node:path'
import { getRequestListener } from '@hono/node-server'
import type { Hono } from 'hono'
import { createApp } from './app'
import { moveClock } from './clock'
import { openDatabase } from './database'
import { logRequest } from './log'
import { pushLines } from './outside/push'
import { builtPages, changingPages } from './pages'
import { readFact } from './rules/facts'
import { seed } from './seed/seed'
import { settings } from './settings'
import { chatSocket } from './sockets/chat'
import { keepUp } from './upkeep'

const db = openDatabase(join(settings.dataFolder, 'wenlo.db'))
seed(db)
moveClock(readFact(db, 'clock_ahead', 0))
setInterval(() => keepUp(db), 1000)

const server = createServer()
if (process.argv.includes('--dev')) {
  const { pages, middleware } = await changingPages(server)
  const answer = answerWith(pages)
  server.on('request', (request, response) => middleware(request, response, () => answer(request, response)))
} else {
  server.on('request', answerWith(builtPages()))
}

pushLines(db, server)
await listen(chatSocket(db), settings.chatPort, 'CHAT_PORT')
await listen(server, settings.port, 'PORT')
console.log(`Wenlo交友 is ready: http://localhost:${settings.port}/desk/`)

function listen(server: Server, port: number, setting: string) {
  server.once('error', (error: NodeJS.ErrnoException) => {
    if (error.code !== 'EADDRINUSE') throw error
    console.error(`Port ${port} is in use already. Set ${setting} to a free one.`)
    process.exit(1)
  })
  return new Promise<void>((resolve) => server.listen(port, resolve))
}

function answerWith(pages: Hono): RequestListener {
  const answer = getRequestListener(createApp(db, join(settings.dataFolder, 'oss'), pages).fetch)
  return (request, response) => {
    logRequest(request, response)
    void answer(request, response)
  }
}
