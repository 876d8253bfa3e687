import { NoAnswer } from '@/kit/request'
import { tryOnScopeDispose } from '@vueuse/core'

/** In milliseconds. Phones can't tell for certain when a server is within reach again; one has to ask. */
const PAUSE = 3000

function passOver(failure: unknown) {
  if (!(failure instanceof NoAnswer)) throw failure
}

/**
 * Loads what a page shows: `const loadCounters = untilAnswered(async () => …)`. When there is no answer it goes on
 * asking, quietly, until there is one or the page closes. A newer call takes the place of an older one.
 */
export function untilAnswered<Args extends unknown[]>(load: (...args: Args) => Promise<unknown>) {
  let newest = 0
  let closed = false
  let timer: ReturnType<typeof setTimeout> | undefined
  tryOnScopeDispose(() => {
    closed = true
    clearTimeout(timer)
  })

  return async function ask(...args: Args): Promise<void> {
    clearTimeout(timer)
    const call = ++newest
    try {
      await load(...args)
    } catch (failure) {
      if (failure instanceof NoAnswer && call === newest && !closed)
        timer = setTimeout(() => void ask(...args).catch(passOver), PAUSE)
      throw failure
    }
  }
}
