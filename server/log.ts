import type { MiddlewareHandler } from 'hono'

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

export const logRequests: MiddlewareHandler = async (c, next) => {
  const start = performance.now()
  await next()
  console.log(`${c.req.method} ${c.req.path} ${c.res.status} ${Math.round(performance.now() - start)} ms`)
}
