import type { Answer, RefusalCode } from '#contract/call'

/** Tells the user why something was not done. Thrown, it undoes all that the call has written. */
export class Refusal extends Error {
  override name = 'Refusal'
  constructor(
    message: string,
    /** 2: too few star coins. */
    readonly code: RefusalCode = 0,
  ) {
    super(message)
  }
}

export class Accepted<Data> {
  constructor(
    readonly msg: string,
    readonly data: Data,
  ) {}
}

/** A success with a text for the user: `return accepted('已置顶')`. */
export function accepted(msg: string): Accepted<null>
export function accepted<Data>(msg: string, data: Data): Accepted<Data>
export function accepted(msg: string, data: unknown = null) {
  return new Accepted(msg, data)
}

export function answered<Data>(data: Data, msg = ''): Answer<Data> {
  return { code: 1, msg, data }
}

export function refused(msg: string, code: RefusalCode = 0): Answer<never> {
  return { code, msg, data: null }
}
