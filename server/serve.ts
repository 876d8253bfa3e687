import type { Call, DataOf, Received } from '#contract/call'
import type { Accepted, Refusal } from './answer'
import type { Work } from './database'
import type { User } from './tables/users'

/** What a handler knows besides the fields sent. */
interface OpenContext extends Work {
  /** The address the phone reached the server at: "http://192.168.1.5:8080". */
  origin: string
}

export interface Context extends OpenContext {
  /** Whoever is asking. */
  user: User
  /** The token of this phone's session. */
  token: string
}

type ContextOf<C extends Call> = C['open'] extends true ? OpenContext : Context

type Outcome<Data> = Data | Accepted<Data> | Refusal | (Data extends null ? void : never)

type Handlers<Calls extends Record<string, Call>> = {
  [Path in keyof Calls]: (
    context: ContextOf<Calls[Path]>,
    input: Received<Calls[Path]>,
  ) => Outcome<DataOf<Calls[Path]>>
}

export interface Endpoint {
  call: Call
  handle: (context: Context, input: Record<string, unknown>) => unknown
}

/**
 * Joins calls with what the server does for them. A handler runs synchronously in a transaction of its own
 * and returns the data, `accepted(msg, data)`, or throws a `Refusal`.
 */
export function serve<Calls extends Record<string, Call>>(calls: Calls, handlers: Handlers<Calls>) {
  const paths = Object.keys(calls)
  return new Map(paths.map((path) => [path, { call: calls[path], handle: handlers[path] } as Endpoint]))
}
