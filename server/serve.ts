import type { BesideOf, Call, DataOf, Received } from '#contract/call'
import type { Accepted } from './answer'
import type { Work } from './database'
import type { User } from './tables/users'

/** What a handler knows besides the fields sent. */
export interface OpenContext extends Work {
  /** The address the phone reached the server at: "http://192.168.1.5:8080". */
  origin: string
  /** Where the phone itself is, as `countUse` takes it. */
  address: string
  /** Its name on the desk, if it lies there. */
  phone: string
}

export interface Context extends OpenContext {
  /** Whoever is asking. */
  user: User
  /** The token of this phone's session. */
  token: string
  /** The answer is that of an earlier call. */
  repeat?: true
}

type ContextOf<C extends Call> = C['open'] extends true ? OpenContext : Context

type Outcome<Data, Beside> = unknown extends Beside
  ? Data | Accepted<Data> | (Data extends null ? void : never)
  : Accepted<Data, Beside>

type Handler<Context, Input, Result> = (context: Context, input: Input) => Result

/** Waits first, and then knows how to go on. */
interface PatientHandler<Context, Input, Result> {
  prepare: (context: Omit<Context, 'afterwards'>, input: Input) => Promise<(context: Context) => Result>
}

type AnyHandler<Context, Input, Result> =
  Handler<Context, Input, Result> | PatientHandler<Context, Input, Result>

type Handlers<Calls extends Record<string, Call>> = {
  [Path in keyof Calls]: AnyHandler<
    ContextOf<Calls[Path]>,
    Received<Calls[Path]>,
    Outcome<DataOf<Calls[Path]>, BesideOf<Calls[Path]>>
  >
}

export interface Endpoint {
  call: Call
  handler: AnyHandler<Context, Record<string, unknown>, unknown>
}

/**
 * A handler that needs something slow, such as the hash of a password: `waitFor(prepare, handle)`. What `prepare`
 * resolves with is the third parameter of `handle`. The world may have changed meanwhile, so `handle` looks at it anew.
 */
export const waitFor = <Context, Input, Ready, Result>(
  prepare: (context: Omit<Context, 'afterwards'>, input: Input) => Promise<Ready>,
  handle: (context: Context, input: Input, ready: Ready) => Result,
): PatientHandler<Context, Input, Result> => ({
  async prepare(context, input) {
    const ready = await prepare(context, input)
    return (context) => handle(context, input, ready)
  },
})

/**
 * Joins calls with what the server does for them. A handler runs synchronously in a transaction of its own
 * and returns the data, `accepted(msg, data)`, or throws a `Refusal`.
 */
export function serve<Calls extends Record<string, Call>>(calls: Calls, handlers: Handlers<Calls>) {
  const paths = Object.keys(calls)
  return new Map(paths.map((path) => [path, { call: calls[path], handler: handlers[path] } as Endpoint]))
}
