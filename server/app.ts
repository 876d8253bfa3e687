import { Hono } from 'hono'
import { api, refused } from './api'
import { appCalls } from './calls'
import { desk } from './calls/desk'
import type { Database } from './database'
import { logError } from './log'
import { onlyThisMachine } from './this-machine'

/** Everything that the server answers over HTTP. `pages` are the app and the desk themselves. */
export function createApp(db: Database, pages = new Hono()) {
  return new Hono()
    .route('/api', api(db, appCalls))
    .use('/desk/api/*', onlyThisMachine)
    .route('/desk/api', api(db, desk))
    .route('/', pages)
    .notFound((c) => c.json(refused('没有这个地址'), 404))
    .onError((error, c) => {
      logError(error)
      return c.json(refused('服务器出错了,请稍后再试'), 500)
    })
}
