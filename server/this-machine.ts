import { getConnInfo } from '@hono/node-server/conninfo'
import type { MiddlewareHandler } from 'hono'
import { refused } from './answer'

const LOOPBACK = /^(127(\.\d+){3}|::1|::ffff:127(\.\d+){3})$/
const OWN_HOST = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/

/**
 * Lets in only who sits at this machine. A page from elsewhere, open in this machine's browser, also comes from
 * the loopback address. Browsers name it as the origin of what it posts, and tell of all else, such as its
 * pictures, that it comes from another site.
 */
export const onlyThisMachine: MiddlewareHandler = async (c, next) => {
  const { address = '' } = getConnInfo(c).remote
  const host = c.req.header('host') ?? ''
  const { origin = `http://${host}`, 'sec-fetch-site': site = 'none' } = c.req.header()
  const isOwnPage = origin === `http://${host}` && ['same-origin', 'none'].includes(site)
  if (!LOOPBACK.test(address) || !OWN_HOST.test(host) || !isOwnPage)
    return c.json(refused('只能在运行服务器的电脑上使用'), 403)
  await next()
}
