import { NoAnswer } from '@/kit/request'
import { tryOnScopeDispose } from '@vueuse/core'
import { computed, shallowReactive } from 'vue'

/** In milliseconds. Phones can't tell for certain when a server is within reach again; one has to ask. */
const PAUSE = 3000

/** What is waiting for its next try. */
const waiting = shallowReactive(new Set<object>())
/** While something is missing on a page because the network is away. */
export const reconnecting = computed(() => waiting.size > 0)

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
    waiting.delete(ask)
  })

  async function ask(...args: Args): Promise<void> {
    clearTimeout(timer)
    const call = ++newest
    const counts = () => call === newest && !closed
    try {
      await load(...args)
      if (counts()) waiting.delete(ask)
    } catch (failure) {
      if (counts()) {
        if (failure instanceof NoAnswer) {
          waiting.add(ask)
          timer = setTimeout(() => void ask(...args).catch(passOver), PAUSE)
        } else waiting.delete(ask)
      }
      throw failure
    }
  }
  return ask
}
