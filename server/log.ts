import type { IncomingMessage, ServerResponse } from 'node:http'

// Log lines never hold a query, a body or a header: tokens, codes and passwords travel there.

export function logError(error: unknown) {
  console.error(error instanceof Error ? error.stack : error)
}

/** Takes a step whose failure must not undo or hide what has been done before. */
export function attempt(step: () => void) {
  try {
    step()
  } catch (error) {
    logError(error)
  }
}

export function logRequest({ method, url }: IncomingMessage, response: ServerResponse) {
  const start = performance.now()
  const path = url?.split('?')[0]
  // The desk asks for news all the time.
  if (path?.startsWith('/desk/api/')) return
  response.once('close', () => {
    console.log(`${method} ${path} ${response.statusCode} ${Math.round(performance.now() - start)} ms`)
  })
}
