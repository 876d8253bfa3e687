import { z } from 'zod'
import { turnsTexts } from './titles'

// Every text, list and number has a bound, so that nobody can send more than the server or another phone can bear.

/** A GET sends every value as text, so numbers are taken in both forms. */
const number = (form: RegExp) => z.union([z.number(), z.string().regex(form).transform(Number)])

export const whole = number(/^-?\d+$/).pipe(z.int())
/** Money, as far as sums of it stay exact. */
export const amount = number(/^\d+(\.\d+)?$/).pipe(z.number().nonnegative().max(1e12))
/** A longitude or latitude. */
export const degrees = number(/^-?\d+(\.\d+)?$/).pipe(z.number().min(-180).max(180))
/** The public number of a user. */
export const wasteId = whole.pipe(z.int().positive())
export const flag = whole.pipe(z.union([z.literal(0), z.literal(1)]))
/**
 * A text of its own, such as a letter or a description. Nobody types more into a form. A field that takes more says so by
 * itself.
 */
export const prose = z.string().max(5000)
/** A name, a title or the like, which stands in one line with texts of others, and must not turn them round. */
export const text = prose.refine((text) => !turnsTexts(text), '文字里有改变方向的特殊符号，请重新输入')

/** A district that was chosen. The server goes by its code, and knows the names that belong to it. */
export const region = {
  area_code: text,
  address: text,
  province_name: text,
  city_name: text,
  area_name: text,
}

/** The phone's own name of a purchase: whatever the network does to the answer, it is booked once. */
export const purchaseId = text.max(50).default('')

/** A paged list is asked for a `page`, counted from 1, of `pagesize` rows. */
export const paging = {
  page: whole.pipe(z.int().min(1)).default(1),
  pagesize: whole.pipe(z.int().min(1).max(100)).default(10),
}

const json = z.string().transform((text, context): unknown => {
  try {
    return JSON.parse(text)
  } catch {
    context.addIssue('不是有效的数据')
    return z.NEVER
  }
})

/** A record: `nested(z.object({ … }))`. In a GET it travels as JSON text. */
export const nested = <Schema extends z.ZodType>(schema: Schema) => z.union([schema, json.pipe(schema)])
/** A list: `listOf(wasteId)`. One that may be longer says so by itself. */
export const listOf = <Schema extends z.ZodType>(schema: Schema, longest = 100) =>
  nested(z.array(schema).max(longest))

/** A list of ids as text, joined by commas. */
export const joinedIds = text
  .regex(/^(\d+(,\d+)*)?$/)
  .transform((ids) => (ids ? ids.split(',').map(Number) : []))
  .pipe(z.array(z.int()).max(100))
