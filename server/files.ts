import { mkdirSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono, type MiddlewareHandler } from 'hono'
import { smallOf } from './media/folders'
import { smallPictures } from './media/smallPictures'

/** Pictures that ship with the server. */
const assets = fileURLToPath(new URL('assets', import.meta.url))

function folder(root: string, address: string, seconds: number) {
  return serveStatic({
    root,
    rewriteRequestPath: (path) => path.slice(address.length),
    onFound(path, c) {
      c.header('cache-control', `public, max-age=${seconds}`)
      // Hono doesn't know it, and some phones play no sound that isn't called one.
      if (path.endsWith('.m4a')) c.header('content-type', 'audio/mp4')
    },
  })
}

/** User media at `/oss/`, among them the pictures that new accounts start with, `/assets/`, and what the shop pages show. */
export function files(bucket: string) {
  mkdirSync(bucket, { recursive: true })
  const year = 365 * 24 * 3600
  const day = 24 * 3600
  const copies = smallOf(bucket)
  mkdirSync(copies, { recursive: true })
  const hasSmall = smallPictures(copies)

  /** `?small` asks for a photo as lists show it. */
  function small(address: string, folders: string[]): MiddlewareHandler {
    const send = folder(copies, address, year)
    return async (c, next) => {
      if (c.req.query('small') === undefined) return next()
      if (hasSmall(c.req.path.slice(address.length), folders)) return send(c, next)
      await next()
      // The next time there may be a small one.
      c.header('cache-control', 'no-cache')
    }
  }

  return (
    new Hono()
      .get('/oss/*', small('/oss', [bucket, assets]))
      .get('/assets/*', small('/assets', [assets]))
      .get('/oss/*', folder(bucket, '/oss', year), folder(assets, '/oss', day))
      .get('/assets/*', folder(assets, '/assets', day))
      // The shop server has a root of its own.
      .get('/shop/static/*', folder(assets, '', day))
  )
}
