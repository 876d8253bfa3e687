import { z } from 'zod'

/** Codes of a refusal. 2: something has to come first, mostly more star coins. */
export type RefusalCode = 0 | 2

/**
 * What every call answers. `code` 1 is a success; otherwise `msg` tells the user why not. A few answer more than `data`:
 * that stands `Beside` it. A `repeat` is the answer to an earlier call, and nothing has happened since.
 */
export type Answer<Data, Beside = unknown> =
  | ({ code: 1; msg: string; data: Data; repeat?: true } & Beside)
  | { code: RefusalCode; msg: string; data: null }

type NameIn<Form> = Form extends unknown ? keyof Form : never
/** One form after the other, each without the fields that only others have. */
type EachOf<Forms, Form = Forms> = Form extends z.ZodRawShape
  ? z.ZodObject<Form & Record<Exclude<NameIn<Forms>, keyof Form>, typeof absent>>
  : never

export interface Call<
  Data = unknown,
  Forms extends z.ZodRawShape = z.ZodRawShape,
  Open extends boolean = boolean,
  Beside = unknown,
> {
  fields: z.ZodType<z.output<EachOf<Forms>>, z.input<EachOf<Forms>>>
  /** May be called without a session. */
  open: Open
  /** Only a type: what a successful answer carries. */
  data?: Data
  beside?: Beside
}

/** What a caller sends. */
export type Sent<C extends Call> = z.input<C['fields']>
/** What a handler receives, checked and converted. */
export type Received<C extends Call> = z.output<C['fields']>
export type DataOf<C extends Call> = C extends { data?: infer Data } ? Data : never
export type BesideOf<C extends Call> = C extends { beside?: infer Beside } ? Beside : never
export type AnswerOf<C extends Call> = Answer<DataOf<C>, BesideOf<C>>

/**
 * `call<number>()({ page: whole })` is a call that sends `page` and is answered with a number. Where pages send
 * different forms to one path, it takes them all: `call<null>()(userReport, roomReport)`. `call<Row[], { total: number }>`
 * also answers a `total` beside its `data`.
 */
export function call<Data, Beside = unknown>() {
  return <Forms extends z.ZodRawShape[]>(...forms: Forms): Call<Data, Forms[number], false, Beside> => ({
    fields: oneOf(forms),
    open: false,
  })
}

/** A call that needs no session, such as the ways to sign in. */
export function openCall<Data>() {
  return <Forms extends z.ZodRawShape[]>(...forms: Forms): Call<Data, Forms[number], true> => ({
    fields: oneOf(forms),
    open: true,
  })
}

const absent = z.never().optional()

/** A form with a wrong field must not pass for another one that lacks this field. So each refuses what it lacks. */
function oneOf<Forms extends z.ZodRawShape[]>(forms: Forms) {
  const lacking = Object.fromEntries(forms.flatMap(Object.keys).map((name) => [name, absent]))
  const fields: z.ZodType = z.union(forms.map((form) => z.object({ ...lacking, ...form })))
  return fields as Call<unknown, Forms[number]>['fields']
}

/** A page of a list, and the length of the whole list. The request sends `paging`. */
export interface PagedData<Row> {
  total: number
  per_page: number
  current_page: number
  last_page: number
  data: Row[]
}
