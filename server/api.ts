import { type Context as Exchange, Hono } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import type { Answer } from '#contract/call'
import { Accepted, answered, Refusal, refused } from './answer'
import { type Database, transact } from './database'
import { userOfToken } from './rules/sessions'
import type { Context, Endpoint } from './serve'

/** Far more than any call sends; files have calls of their own. */
const limitSize = bodyLimit({ maxSize: 2 ** 20, onError: (c) => c.json(refused('内容太长了'), 413) })

/** Answers typed calls, by GET and POST alike. */
export function api(db: Database, endpoints: Map<string, Endpoint>) {
  return new Hono().on(['GET', 'POST'], '/:path{.+}', limitSize, async (c) => {
    const endpoint = endpoints.get(c.req.param('path'))
    if (!endpoint) return c.json(refused('没有这个接口'), 404)

    const fields = await readFields(c)
    // Nothing waits from here on: no other call may change what is known of the user.
    const token = c.req.header('token') ?? ''
    const user = userOfToken(db, token)
    if (!user && !endpoint.call.open) return c.json(refused('请先登录'), 401)

    const sent = endpoint.call.fields.safeParse(fields, {
      error: ({ path = [] }) => ['填写有误', ...path].join('：'),
    })
    if (!sent.success) return c.json(refused(sent.error.issues[0]?.message ?? '填写有误'))

    const { origin } = new URL(c.req.url)
    // An open call is typed not to look at the user.
    const session = { user, token, origin } as Context
    return c.json(perform(db, (work) => endpoint.handle({ ...session, ...work }, sent.data)))
  })
}

/** A body that can't be read is refused like wrong fields. */
async function readFields({ req }: Exchange): Promise<unknown> {
  if (req.method === 'GET') return req.query()
  const body: Promise<unknown> = req.header('content-type')?.includes('json') ? req.json() : req.parseBody()
  return body.catch(() => undefined)
}

function perform(db: Database, handle: Parameters<typeof transact>[1]): Answer<unknown> {
  try {
    const outcome = transact(db, handle)
    if (outcome instanceof Refusal) return refused(outcome.message, outcome.code)
    if (outcome instanceof Accepted) return answered(outcome.data, outcome.msg)
    return answered(outcome ?? null)
  } catch (error) {
    if (error instanceof Refusal) return refused(error.message, error.code)
    throw error
  }
}
