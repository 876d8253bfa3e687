import { getConnInfo } from '@hono/node-server/conninfo'
import type { Context, MiddlewareHandler } from 'hono'
import { refused } from './answer'

const LOOPBACK = /^(127(\.\d+){3}|::1|::ffff:127(\.\d+){3})$/
const OWN_HOST = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/

export const addressOfPhone = (c: Context) => placeOfAddress(getConnInfo(c).remote.address)

/**
 * Where a phone is, to slow down whoever floods from there. With IPv6 a household has billions of addresses, whose
 * first half is the same.
 */
export function placeOfAddress(remote = '') {
  const address = remote.replace('::ffff:', '')
  if (!address.includes(':')) return address
  const [start = ''] = address.split('::')
  return [...start.split(':'), 0, 0, 0].slice(0, 4).join(':')
}

/**
 * Lets in only who sits at this machine. Host and Origin are checked too: a page from elsewhere, open in
 * this machine's browser, also comes from the loopback address.
 */
export const onlyThisMachine: MiddlewareHandler = async (c, next) => {
  const { address = '' } = getConnInfo(c).remote
  const host = c.req.header('host') ?? ''
  const origin = c.req.header('origin')
  const isHere = LOOPBACK.test(address) && OWN_HOST.test(host) && (!origin || origin === `http://${host}`)
  if (!isHere) return c.json(refused('只能在运行服务器的电脑上使用'), 403)
  await next()
}

/**
 * Lets a GET only ask. Whatever changes something is posted, as the address of a GET may stand in a picture: on a
 * page from elsewhere, or in what a user has sent and the desk shows.
 */
export const getOnlyAsks: MiddlewareHandler = async (c, next) => {
  const asks = c.req.path.endsWith('/sms') || !Object.keys(c.req.query()).length
  if (c.req.method === 'GET' && !asks) return c.json(refused('请用 POST 提交'), 405)
  await next()
}
