import { expect, it } from 'vitest'
import { z } from 'zod'
import { appCalls } from './calls'
import { desk } from './calls/desk'
import { shop } from './calls/shop'
import { ads } from './outside/ads'
import { payment } from './outside/payment'
import { signInServices } from './outside/signIn'

type Schema = z.core.JSONSchema.JSONSchema

const isBounded = ({ type, ...schema }: Schema) => {
  if (schema.anyOf || schema.not || schema.enum || schema.const !== undefined) return true
  if (type === 'string') return schema.maxLength !== undefined
  if (type === 'number' || type === 'integer') return schema.maximum !== undefined
  if (type === 'array') return schema.maxItems !== undefined
  if (type === 'object') return schema.additionalProperties === false || schema.maxProperties !== undefined
  return type === 'boolean'
}

/** The places where a sender chooses how long, how great or how many. */
function unbounded(schema: Schema, place: string): string[] {
  const within = [
    ...(schema.anyOf ?? []).map((option) => [option, place]),
    ...Object.entries(schema.properties ?? {}).map(([name, field]) => [field, `${place} ${name}`]),
    ...[schema.items, schema.additionalProperties].filter(Boolean).map((item) => [item, `${place}[]`]),
  ] as [Schema, string][]
  return [...(isBounded(schema) ? [] : [place]), ...within.flatMap((inner) => unbounded(...inner))]
}

it('bounds every text, number and list that reaches a handler', () => {
  const calls = [...appCalls, ...shop, ...desk, ...ads, ...payment, ...signInServices]
  const free = calls.flatMap(([path, { call }]) =>
    unbounded(z.toJSONSchema(call.fields, { unrepresentable: 'any' }), path),
  )
  expect(free).toEqual([])
})
