import { Hono } from 'hono'
import { api, refused } from './api'
import { appCalls } from './calls'
import type { Database } from './database'
import { logError, logRequests } from './log'

/** Everything that the server answers over HTTP. `pages` are the app and the desk themselves. */
export function createApp(db: Database, pages = new Hono()) {
  return new Hono()
    .use(logRequests)
    .route('/api', api(db, appCalls))
    .route('/', pages)
    .notFound((c) => c.json(refused('没有这个地址'), 404))
    .onError((error, c) => {
      logError(error)
      return c.json(refused('服务器出错了,请稍后再试'), 500)
    })
}
