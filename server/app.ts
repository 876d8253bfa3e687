import { Hono } from 'hono'
import { cors } from 'hono/cors'
import { Postponement, Refusal, refused } from './answer'
import { api } from './api'
import { appCalls } from './calls'
import { desk } from './calls/desk'
import { refusedByShop, shop } from './calls/shop'
import { companyPages } from './companyPages'
import type { Database } from './database'
import { documents } from './documents'
import { files } from './files'
import { identityPhotos } from './identityPhotos'
import { logError } from './log'
import { bucket } from './media/folders'
import { shopUploads, uploads } from './media/uploads'
import { ads } from './outside/ads'
import { payment } from './outside/payment'
import { mapService } from './outside/places'
import { signInServices } from './outside/signIn'
import { packages } from './rules/versions'
import { sharePages } from './sharePages'
import { shopPages } from './shopPages'
import { getOnlyAsks, onlyThisMachine } from './thisMachine'

/**
 * Everything that the server answers over HTTP. `pages` are the app and the desk themselves. One of the shared pages
 * lies among the calls, so they come first.
 */
export function createApp(db: Database, pages = new Hono()) {
  return (
    new Hono()
      // A build of the app may lie elsewhere. It shows who asks by a token, which no other page has.
      .use(cors({ origin: '*', maxAge: 86_400, exposeHeaders: ['date'] }))
      .use(async (c, next) => {
        await next()
        // What a user has uploaded must never run as something else.
        c.res.headers.set('x-content-type-options', 'nosniff')
      })
      .route('/', sharePages(db))
      .route('/api/common', uploads(db))
      .route('/api', api(db, appCalls))
      .route('/shop/api/common', shopUploads(db))
      .route('/shop/api', api(db, shop, refusedByShop))
      .route('/outside/payment', api(db, payment))
      .route('/outside/ads', api(db, ads))
      .route('/outside/map', mapService())
      .use('/outside/sign-in/*', onlyThisMachine)
      .route('/outside/sign-in', api(db, signInServices))
      .use('/desk/api/*', onlyThisMachine, getOnlyAsks)
      .route('/', identityPhotos(db))
      .route('/desk/api', api(db, desk))
      .route('/', packages(db))
      .route('/', companyPages(db))
      .route('/shop', shopPages(db))
      .route('/', documents)
      .route('/', files(bucket))
      .route('/', pages)
      .notFound((c) => c.json(refused('地址不存在'), 404))
      .onError((error, c) => {
        if (error instanceof Refusal) {
          const status = error instanceof Postponement ? 429 : 422
          return c.json(refused(error.message, error.code), status)
        }
        logError(error)
        return c.json(refused('服务器出错了，请稍后再试'), 500)
      })
  )
}
