import { readonly, ref } from 'vue'

/** Work that a double tap starts only once. `busy` is true until it has ended. */
export function useBusy<Args extends unknown[]>(work: (...args: Args) => Promise<unknown>) {
  const busy = ref(false)
  async function run(...args: Args) {
    if (busy.value) return
    busy.value = true
    await work(...args).finally(() => (busy.value = false))
  }
  return { busy: readonly(busy), run }
}
