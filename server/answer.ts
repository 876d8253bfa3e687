import type { Answer, RefusalCode } from '#contract/call'

/** Tells the user why something was not done. Thrown, it undoes all that the call has written. */
export class Refusal extends Error {
  override name = 'Refusal'
  constructor(
    message: string,
    /** 2: something has to come first, mostly more star coins. */
    readonly code: RefusalCode = 0,
    /** The name of the field that is wrong, for the log. */
    readonly field = '',
  ) {
    super(message)
  }
}

/** A refusal of what may go through later, as it is. */
export class Postponement extends Refusal {}

export class Accepted<Data, Beside = unknown> {
  constructor(
    readonly msg: string,
    readonly data: Data,
    readonly beside?: Beside,
  ) {}
}

/** A success with a text for the user, `return accepted('已置顶')`, or with more than the data. */
export function accepted(msg: string): Accepted<null>
export function accepted<Data, Beside>(msg: string, data: Data, beside?: Beside): Accepted<Data, Beside>
export function accepted(msg: string, data: unknown = null, beside?: unknown) {
  return new Accepted(msg, data, beside)
}

export function answered<Data>(data: Data, msg = ''): Answer<Data> {
  return { code: 1, msg, data }
}

export function refused(msg: string, code: RefusalCode = 0): Answer<never> {
  return { code, msg, data: null }
}
