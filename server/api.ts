import type { HttpBindings } from '@hono/node-server'
import { type Context as Exchange, Hono } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import type { z } from 'zod'
import type { Answer, RefusalCode } from '#contract/call'
import { Accepted, answered, Refusal, refused } from './answer'
import { longestBody } from './bodySize'
import { now } from './clock'
import { type Database, transact, type Work } from './database'
import { markRefused } from './log'
import type { Context, Endpoint } from './serve'
import { userOfToken } from './sessions'
import { addressOfPhone, originOf } from './thisMachine'
import { takeTurn } from './turns'

const refuseSize = (c: Exchange) => c.json(refused('内容太长了'), 413)
const refuseBody = (c: Exchange) => c.json(refused(WRONG), 400)

/**
 * Answers a call that sends too much. Phones tell how much they send. To look at the body itself costs more than most
 * calls.
 */
async function limitSize(c: Exchange, maxSize: number) {
  if (c.req.method === 'GET') return
  const size = c.req.header('content-length')
  if (!size || c.req.header('transfer-encoding'))
    return bodyLimit({ maxSize, onError: refuseSize })(c, async () => {}).catch(() => refuseBody(c))
  if (Number(size) > maxSize) return refuseSize(c)
}

/** Answers typed calls, by GET and POST alike. `refuse` makes the answer to a call that fails. */
export function api(
  db: Database,
  endpoints: Map<string, Endpoint>,
  refuse: (msg: string, code: RefusalCode, path: string) => object = refused,
) {
  return new Hono()
    .use(async (c, next) => {
      await next()
      // Phones go by it, wherever the desk has moved the clock to.
      c.res.headers.set('date', new Date(now() * 1000).toUTCString())
    })
    .on(['GET', 'POST'], '/:path{.+}', async (c) => {
      const endpoint = endpoints.get(c.req.param('path'))
      if (!endpoint) return c.json(refused('接口不存在'), 404)
      const { call, handler } = endpoint

      const token = c.req.header('token') ?? ''
      const origin = originOf(c)
      const address = addressOfPhone(c)
      const phone = /[?&]phone=([\w-]+)/.exec(c.req.header('referer') ?? '')?.[1] ?? ''
      // An open call is typed not to look at the user.
      const readSession = () => ({ user: userOfToken(db, token), token, origin, address, phone }) as Session
      const isLapsed = ({ user }: Session) => !user && !call.open

      // To read what is sent takes time, which strangers don't get.
      const asking = readSession()
      if (isLapsed(asking)) return c.json(refused('请先登录'), 401)
      const tooLong = await limitSize(c, longestBody(call))
      if (tooLong) return tooLong
      const fields = await readFields(c)
      if (fields === undefined) return refuseBody(c)
      await takeTurn(asking.user?.id ?? address)
      // Nothing waits between looking at the user and writing: no other call may change what is known of the user.
      let session = readSession()
      if (isLapsed(session)) return c.json(refused('请先登录'), 401)

      const sent = call.fields.safeParse(fields, { error: whatIsWrong })
      if (!sent.success) {
        const [issue] = sent.error.issues
        throw new Refusal(issue?.message ?? WRONG, 0, issue?.path.join('.'))
      }
      const finish = (handle: (context: Context) => unknown) =>
        c.json(
          transact(db, (work) => {
            const context: Context = { ...session, ...work }
            return { ...answer(handle(context)), repeat: context.repeat }
          }),
        )
      if (typeof handler === 'function') return finish((context) => handler(context, sent.data))

      const handle = await handler.prepare({ ...session, db, now: now() }, sent.data)
      session = readSession()
      if (isLapsed(session)) return c.json(refused('请先登录'), 401)
      return finish(handle)
    })
    .onError((error, c) => {
      if (!(error instanceof Refusal)) throw error
      markRefused((c.env as HttpBindings).incoming, error)
      return c.json(refuse(error.message, error.code, c.req.path))
    })
}

type Session = Omit<Context, keyof Work>

const WRONG = '填写有误，请检查后重试'

/** Users don't know the names of fields. Of several forms, the one that fits best tells. */
function whatIsWrong(issue: z.core.$ZodRawIssue) {
  if (issue.code === 'too_big' && issue.origin === 'string') return '内容太长，请删减后再提交'
  if (issue.code === 'too_big' && issue.origin === 'array') return `一次最多${issue.maximum}个，请分几次`
  const forms = issue.code === 'invalid_union' ? issue.errors : []
  const [closest] = forms.toSorted((one, other) => one.length - other.length)
  return closest?.[0]?.message ?? WRONG
}

/** Nothing, if the body can't be read. */
async function readFields({ req }: Exchange): Promise<unknown> {
  if (req.method === 'GET') return req.query()
  const body: Promise<unknown> = req.header('content-type')?.includes('json') ? req.json() : req.parseBody()
  return body.catch(() => undefined)
}

function answer(outcome: unknown): Answer<unknown> {
  if (outcome instanceof Accepted)
    return { ...answered(outcome.data, outcome.msg), ...(outcome.beside as object | undefined) }
  return answered(outcome ?? null)
}
