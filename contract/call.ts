import { z } from 'zod'

/** Codes of a refusal. 2: the balance of star coins is too low. */
export type RefusalCode = 0 | 2

/** What every call answers. `code` 1 is a success; otherwise `msg` tells the user why not. */
export type Answer<Data> =
  { code: 1; msg: string; data: Data } | { code: RefusalCode; msg: string; data: null }

export interface Call<
  Data = unknown,
  Fields extends z.ZodRawShape = z.ZodRawShape,
  Open extends boolean = boolean,
> {
  fields: z.ZodObject<Fields>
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
  return <Fields extends z.ZodRawShape>(fields: Fields): Call<Data, Fields, false> => ({
    fields: z.object(fields),
    open: false,
  })
}

/** A call that needs no session, such as the ways to sign in. */
export function openCall<Data>() {
  return <Fields extends z.ZodRawShape>(fields: Fields): Call<Data, Fields, true> => ({
    fields: z.object(fields),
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
