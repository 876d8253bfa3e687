import { getConnInfo } from '@hono/node-server/conninfo'
import type { Context, MiddlewareHandler } from 'hono'
import { refused } from './answer'

const LOOPBACK = /^(127(\.\d+){3}|::1|::ffff:127(\.\d+){3})$/
const OWN_HOST = /^(localhost|127\.0\.0\.1|\[::1\])(:\d+)?$/

/** What a proxy adds. All that comes by one comes from its own address. */
const ADDED = ['x-forwarded-for', 'x-forwarded-host', 'x-forwarded-proto', 'x-real-ip', 'forwarded', 'via']

/** The last word of a list that proxies make longer: that of the one on this machine. Nobody else is believed. */
const toldBy = (remote = '', list = '') => (LOOPBACK.test(remote) ? list.split(',').at(-1)!.trim() : '')

const remoteOf = (c: Context) => getConnInfo(c).remote.address

/** By what name a phone reaches the server: "https://192.168.1.5:8080". */
export function originOf(c: Context) {
  const { protocol, host } = new URL(c.req.url)
  const isSecure = toldBy(remoteOf(c), c.req.header('x-forwarded-proto')) === 'https'
  return `${isSecure ? 'https:' : protocol}//${host}`
}

export const addressOfPhone = (c: Context) => placeOfAddress(remoteOf(c), c.req.header('x-forwarded-for'))

/**
 * Where a phone is, to slow down whoever floods from there. With IPv6 a household has billions of addresses, whose
 * first half is the same.
 */
export function placeOfAddress(remote = '', forwardedFor?: string) {
  const address = (toldBy(remote, forwardedFor) || remote).replace('::ffff:', '')
  if (!address.includes(':')) return address
  const [start = ''] = address.split('::')
  return [...start.split(':'), 0, 0, 0].slice(0, 4).join(':')
}

/**
 * Lets in only who sits at this machine. Host and Origin are checked too: a page from elsewhere, open in this machine's
 * browser, also comes from the loopback address. So does everybody behind a proxy. Most that add nothing still show:
 * browsers ask to keep their connection, and few proxies do. Those few have to add who is asking.
 */
export const onlyThisMachine: MiddlewareHandler = async (c, next) => {
  const host = c.req.header('host') ?? ''
  const origin = c.req.header('origin')
  const isDirect =
    /keep-alive/i.test(c.req.header('connection') ?? '') && !ADDED.some((name) => c.req.header(name))
  const isHere = LOOPBACK.test(remoteOf(c) ?? '') && OWN_HOST.test(host) && isDirect
  if (!isHere || (origin && origin !== originOf(c)))
    return c.json(refused('只能在运行服务器的电脑上使用'), 403)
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
