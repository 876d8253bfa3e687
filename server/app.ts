import { Hono } from 'hono'
import { api, refused } from './api'
import { appCalls } from './calls'
import type { Database } from './database'
import { logError } from './log'

/** Everything that the server answers over HTTP, but for the pages of the app and the desk. */
export function createApp(db: Database) {
  const app = new Hono()
  app.route('/api', api(db, appCalls))
  app.notFound((c) => c.json(refused('没有这个地址'), 404))
  app.onError((error, c) => {
    logError(error)
    return c.json(refused('服务器出错了,请稍后再试'), 500)
  })
  return app
}
