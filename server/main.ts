import { createServer, type RequestListener } from 'node:http'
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

server.on('upgrade', pushLines(db))
chatSocket(db).listen(settings.chatPort)

server.listen(settings.port, () => {
  console.log(`Wenlo交友 is ready: http://localhost:${settings.port}/desk/`)
})

function answerWith(pages: Hono): RequestListener {
  const answer = getRequestListener(createApp(db, join(settings.dataFolder, 'oss'), pages).fetch)
  return (request, response) => {
    logRequest(request, response)
    void answer(request, response)
  }
}
