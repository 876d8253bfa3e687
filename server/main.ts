import { createServer } from 'node:http'
import { join } from 'node:path'
import { getRequestListener } from '@hono/node-server'
import { createApp } from './app'
import { openDatabase } from './database'
import { builtPages, changingPages } from './pages'
import { settings } from './settings'

const db = openDatabase(join(settings.dataFolder, 'wenlo.db'))
const server = createServer()

if (process.argv.includes('--dev')) {
  const { pages, middleware } = await changingPages(server)
  const answer = getRequestListener(createApp(db, pages).fetch)
  server.on('request', (request, response) => middleware(request, response, () => answer(request, response)))
} else {
  server.on('request', getRequestListener(createApp(db, builtPages()).fetch))
}

server.listen(settings.port, () => {
  console.log(`Wenlo交友 is ready: http://localhost:${settings.port}/desk/`)
})
