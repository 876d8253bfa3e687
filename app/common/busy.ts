import { promiseTimeout } from '@vueuse/core'
import { readonly, ref } from 'vue'

/** Work that a double tap starts only once. `busy` is true until it has ended, and for `least` milliseconds. */
export function useBusy<Args extends unknown[]>(work: (...args: Args) => Promise<unknown>, least = 0) {
  const busy = ref(false)
  const end = () => (busy.value = false)
  async function run(...args: Args) {
    if (busy.value) return
    busy.value = true
    const rest = least ? promiseTimeout(least) : undefined
    // A failure is told at once.
    await work(...args).finally(() => void (rest ? rest.then(end) : end()))
  }
  return { busy: readonly(busy), run }
}
