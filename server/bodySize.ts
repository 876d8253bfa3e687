import { z } from 'zod'
import type { Call } from '#contract/call'

type Schema = z.core.JSONSchema.JSONSchema

/** What phones send beside the fields of a call, or more than these take: then the user learns what is too long. */
const MORE = 2 ** 15
/** Longer bodies are not read at all. */
const LONGEST = 2 ** 20

const sum = (sizes: number[]) => sizes.reduce((total, size) => total + size, 0)

/** How many bytes the JSON of a value may have. A Chinese character takes three. */
function sizeOf({ anyOf = [], type, ...schema }: Schema): number {
  if (type === 'string') return 3 * (schema.maxLength ?? 0) + 30
  if (type === 'array') return (schema.maxItems ?? 0) * sizeOf(schema.items as Schema)
  const fields = Object.entries(schema.properties ?? {}) as [string, Schema][]
  const { maxProperties = 0, additionalProperties } = schema
  return (
    30 +
    Math.max(0, ...anyOf.map((option) => sizeOf(option as Schema))) +
    sum(fields.map(([name, field]) => name.length + sizeOf(field))) +
    (maxProperties && maxProperties * (30 + sizeOf(additionalProperties as Schema)))
  )
}

const known = new WeakMap<Call, number>()

/** The longest body that is read for a call: as much as its fields can hold. */
export function longestBody(call: Call) {
  const size =
    known.get(call) ??
    Math.min(LONGEST, MORE + sizeOf(z.toJSONSchema(call.fields, { io: 'input', unrepresentable: 'any' })))
  known.set(call, size)
  return size
}
