import { z } from 'zod'
import { openCall } from './call'
import { amount, listOf, text, wasteId, whole } from './fields'

export interface Sms {
  mobile: string
  /** The name of the phone that has asked for it, if it lies on the desk. */
  phone: string
  text: string
  /** The code inside the text; empty when it has none. */
  code: string
  /** Unix seconds. */
  at: number
}

/** Something that people at the service decide: an identity check, a mentor's application, a withdrawal. */
export interface Decision {
  id: string
  /** What is asked for, in English: "Identity check". */
  title: string
  /** What accepting it does: "verify the user". */
  accepting: string
  waste_id: number
  nickname: string
  /** What the user has sent, in readable lines. */
  lines: string[]
  /** Addresses of pictures and recordings. */
  pictures: string[]
  sounds: string[]
  videos: string[]
  /** Labels of the amounts that the operator names when accepting it. */
  amounts: string[]
  /** Unix seconds. */
  at: number
}

/** What a page is opened with to show something: its query, and what it finds in the phone's storage, as JSON. */
export type PageExample = Record<'query' | 'stored', Record<string, string | number>>

/** What the desk asks of the server, under `/desk/api/`; answered to this machine only. */
export const deskCalls = {
  /** The newest texts first: those to one number, or all. */
  sms: openCall<Sms[]>()({ mobile: text.optional() }),
  /** What waits for an operator; with an `id`, that one is decided first. */
  decisions: openCall<Decision[]>()({
    id: text.optional(),
    accept: z.boolean().default(false),
    reason: text.default(''),
    /** In star coins, in the order of their labels. */
    amounts: listOf(amount, 5).default([]),
  }),
  /** What a page of the app can be opened with by a user. */
  example: openCall<PageExample>()({ path: text, waste_id: wasteId }),
  /** Gives star coins. */
  coins: openCall<null>()({ waste_id: wasteId, amount: whole.pipe(z.int().positive()) }),
  /** Moves the server's clock on by seconds and answers its time; 0 only asks for it. */
  clock: openCall<number>()({ forward: whole.pipe(z.int().nonnegative()).default(0) }),
  /** Publishes an app version, or tells the newest one. */
  version: openCall<string>()({ version: text.regex(/^\d+(\.\d+)*$/).optional() }),
  /** Gives youth mode a new password, which is answered, for a user who has forgotten it. */
  youth: openCall<string>()({ waste_id: wasteId }),
  /** Signs a user out on all phones. */
  revoke: openCall<null>()({ waste_id: wasteId }),
}
