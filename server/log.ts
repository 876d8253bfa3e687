import type { IncomingMessage, ServerResponse } from 'node:http'
import type { Refusal } from './answer'
import { now, timeOf } from './clock'

// Log lines never hold a query, a body or a header: tokens, codes and passwords travel there.

export function logError(error: unknown) {
  console.error(timeOf(now()), error instanceof Error ? error.stack : error)
}

/** Takes a step whose failure must not undo or hide what has been done before. */
export function attempt(step: () => void) {
  try {
    step()
  } catch (error) {
    logError(error)
  }
}

const refusals = new WeakMap<object, Refusal>()

/** Remembers why a call was refused: its answer is a success to HTTP. */
export const markRefused = (request: object, refusal: Refusal) => refusals.set(request, refusal)

function outcomeOf(request: IncomingMessage, { statusCode }: ServerResponse) {
  const refusal = refusals.get(request)
  if (!refusal) return statusCode
  const { message, field } = refusal
  return `${statusCode} refused: ${message}${field && ` (${field})`}`
}

export function logRequest(request: IncomingMessage, response: ServerResponse) {
  const { method, url } = request
  const start = performance.now()
  const path = url?.split('?')[0]
  // The desk asks for news all the time.
  if (path?.startsWith('/desk/api/')) return
  response.once('close', () => {
    const duration = Math.round(performance.now() - start)
    console.log(`${timeOf(now())} ${method} ${path} ${outcomeOf(request, response)} ${duration} ms`)
  })
}
