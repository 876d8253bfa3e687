import { readFile } from 'node:fs/promises'
import type { Server } from 'node:http'
import { join } from 'node:path'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono } from 'hono'
import { compress } from 'hono/compress'
import { settings } from './settings'

/** The two pages that everything else is loaded from. */
const pages = { '/': 'app/index.html', '/desk/': 'desk/index.html' }

/** The sockets of chats and rooms have ports of their own, which a built page can't know. */
const ports = `data-chat-port="${settings.chatPort}" data-room-port="${settings.roomPort}"`
const withPorts = (page: string) => page.replace('<html', `<html ${ports}`)

const headers = {
  'cache-control': 'no-cache',
  // A page from elsewhere could lay them under the pointer unseen, and one click there pays or decides.
  'content-security-policy': "frame-ancestors 'self'",
}

function htmlPages(read: (file: string) => Promise<string>) {
  const app = new Hono()
  for (const [address, file] of Object.entries(pages))
    app.get(address, async (c) => c.html(withPorts(await read(file)), 200, headers))
  return app.get('/desk', (c) => c.redirect('/desk/'))
}

/** Serves what the build has left. */
export function builtPages() {
  // The name of a built file changes with its content, so phones may keep it for ever.
  const built = serveStatic({
    root: settings.buildFolder,
    precompressed: true,
    onFound: (_, c) => c.header('cache-control', 'public, max-age=31536000, immutable'),
  })
  return new Hono()
    .use(compress())
    .get('/build/*', built)
    .route(
      '/',
      htmlPages((file) => readFile(join(settings.buildFolder, file), 'utf8')),
    )
}

/** What may lie in the project's folder and is nobody's business: data and copies of them, keys, settings. */
const secrets = ['**/.data/**', '*.db', '*.pem', '.env*', '**/.git/**']

/** Builds files as they are asked for, and reloads the pages when they change. */
export async function changingPages(server: Server) {
  const { createServer } = await import('vite')
  const vite = await createServer({
    appType: 'custom',
    server: { middlewareMode: true, hmr: { server }, fs: { deny: secrets } },
  })
  const pages = htmlPages(async (file) => vite.transformIndexHtml(`/${file}`, await readFile(file, 'utf8')))
  return { pages, middleware: vite.middlewares }
}
