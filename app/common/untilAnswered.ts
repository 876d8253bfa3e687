import { type Page, pageKey, topPage } from '@/kit/pages'
import { NoAnswer } from '@/kit/request'
import { tryOnScopeDispose } from '@vueuse/core'
import { computed, hasInjectionContext, inject, shallowReactive } from 'vue'
import { ServerFailure } from './failures'

/** In milliseconds. Phones can't tell for certain when a server is within reach again; one has to ask. */
const PAUSE = 3000

/** What is waiting for its next try. */
const waiting = shallowReactive(new Set<object>())
/** While something is missing on a page because the network is away. */
export const reconnecting = computed(() => waiting.size > 0)

/** What a server that failed has kept from a page, each with the way to ask once more. */
const failed = shallowReactive(new Map<object, { page: Page; again: () => Promise<void> }>())
const missing = computed(() => [...failed.values()].filter(({ page }) => page.id === topPage()?.id))
/** While something is missing on the page in front because the server has failed. */
export const isIncomplete = computed(() => missing.value.length > 0)
export const askAgain = () => Promise.all(missing.value.map(({ again }) => again()))

function passOver(failure: unknown) {
  if (!(failure instanceof NoAnswer)) throw failure
}

type Ask<Args extends unknown[]> = (...args: Args) => Promise<unknown>

/**
 * Loads what a page shows: `const loadCounters = untilAnswered(async () => …)`. It goes on asking like `untilReached`.
 * When the server has failed, the page offers to try again.
 */
export const untilAnswered = <Args extends unknown[]>(load: Ask<Args>) =>
  untilReached(load, hasInjectionContext() ? inject(pageKey, undefined) : undefined)

/**
 * Tells the server something, or loads what has a button of its own to try again. When there is no answer it goes on
 * asking, quietly, until there is one or the page closes. A newer call takes the place of an older one.
 */
export function untilReached<Args extends unknown[]>(work: Ask<Args>, page?: Page) {
  let newest = 0
  let closed = false
  let timer: ReturnType<typeof setTimeout> | undefined
  tryOnScopeDispose(() => {
    closed = true
    clearTimeout(timer)
    waiting.delete(ask)
    failed.delete(ask)
  })

  async function ask(...args: Args): Promise<void> {
    clearTimeout(timer)
    failed.delete(ask)
    const call = ++newest
    const counts = () => call === newest && !closed
    try {
      await work(...args)
      if (counts()) waiting.delete(ask)
    } catch (failure) {
      if (counts()) {
        if (failure instanceof NoAnswer) {
          waiting.add(ask)
          timer = setTimeout(() => void ask(...args).catch(passOver), PAUSE)
        } else waiting.delete(ask)
        if (page && failure instanceof ServerFailure) failed.set(ask, { page, again: () => ask(...args) })
      }
      throw failure
    }
  }
  return ask
}
