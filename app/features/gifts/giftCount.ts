import { inject, type InjectionKey, provide, ref } from 'vue'

const createGiftCount = () => ({
  sendGiftNumber: ref<number | string>(1),
  /** The numbers to choose from are open, see `GiftNumbers.vue`. */
  giftNumberShow: ref(false),
  keypadShow: ref(false),
})
const countKey: InjectionKey<ReturnType<typeof createGiftCount>> = Symbol('gift count')

/** How many pieces of a gift are given: the same for all below the first component that asks. */
export function useGiftCount() {
  const count = inject(countKey, createGiftCount, true)
  provide(countKey, count)
  return count
}
