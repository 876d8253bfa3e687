import { mkdirSync } from 'node:fs'
import { serveStatic } from '@hono/node-server/serve-static'
import { Hono, type MiddlewareHandler } from 'hono'
import type { Database } from './database'
import { cards } from './media/folders'
import { identityOf } from './rules/account/identities'
import { userOfToken } from './sessions'

const sendFrom = (address: string): MiddlewareHandler =>
  serveStatic({
    root: cards,
    rewriteRequestPath: (path) => path.slice(address.length),
    onFound: (_, c) => c.header('cache-control', 'private, no-store'),
  })

/**
 * Photos of identity cards: for the operator by the desk, which answers to this machine only, and at their old address
 * for the phones of whoever has sent them. To everybody else they don't exist.
 */
export function identityPhotos(db: Database) {
  mkdirSync(cards, { recursive: true })
  const send = sendFrom('/oss')
  return new Hono()
    .get('/oss/picture/*', async (c, next) => {
      const user = userOfToken(db, c.req.header('token') ?? '')
      const { front_card = '', back_card = '' } = user ? identityOf(db, user.id) : {}
      const isOwn = [front_card, back_card].includes(c.req.path.replace('/oss/', ''))
      return isOwn ? send(c, next) : next()
    })
    .get('/desk/api/cards/*', sendFrom('/desk/api/cards'), (c) =>
      // Sample people show a picture that everybody has.
      c.redirect(c.req.path.replace('/desk/api/cards', '/oss')),
    )
}
