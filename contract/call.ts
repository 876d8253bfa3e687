import { z } from 'zod'

/** Codes of a refusal. 2: the balance of star coins is too low. */
export type RefusalCode = 0 | 2

/** What every call answers. `code` 1 is a success; otherwise `msg` tells the user why not. */
export type Answer<Data> =
  { code: 1; msg: string; data: Data } | { code: RefusalCode; msg: string; data: null }

/** `platform` tells the phone which server to ask; the servers themselves don't insist on it. */
const common = { platform: z.string().optional() }
type Fields<Own extends z.ZodRawShape> = z.ZodObject<Own & typeof common>

export interface Call<
  Data = unknown,
  Own extends z.ZodRawShape = z.ZodRawShape,
  Open extends boolean = boolean,
> {
  fields: Fields<Own>
  /** May be called without a session. */
  open: Open
  /** Only a type: what a successful answer carries. */
  data?: Data
}

/** What a caller sends. */
export type Sent<C extends Call> = z.input<C['fields']>
/** What a handler receives, checked and converted. */
export type Received<C extends Call> = z.output<C['fields']>
export type DataOf<C extends Call> = C extends Call<infer Data, z.ZodRawShape> ? Data : never

/** `call<number>()({ page: whole })` is a call that sends `page` and is answered with a number. */
export function call<Data>() {
  return <Own extends z.ZodRawShape>(fields: Own): Call<Data, Own, false> => ({
    fields: z.object({ ...fields, ...common }),
    open: false,
  })
}

/** A call that needs no session, such as the ways to sign in. */
export function openCall<Data>() {
  return <Own extends z.ZodRawShape>(fields: Own): Call<Data, Own, true> => ({
    fields: z.object({ ...fields, ...common }),
    open: true,
  })
}

/** A page of a list, and the length of the whole list. The request sends `paging`. */
export interface PagedData<Row> {
  total: number
  per_page: number
  current_page: number
  last_page: number
  data: Row[]
}
