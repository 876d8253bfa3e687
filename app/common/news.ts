import { usePageShown } from '@/kit/pages'
import { createEventHook, useThrottleFn } from '@vueuse/core'

/** Something on the server has changed that pages show. */
function createNews() {
  const news = createEventHook<[]>()
  return {
    tell: () => void news.trigger(),
    /** Runs when that has changed while the page is shown; a flood of changes counts as one. */
    on(hook: () => unknown) {
      const shown = usePageShown()
      news.on(useThrottleFn(() => shown.value && hook(), 1000, true))
    },
  }
}

/** Some conversation has a new letter, or was read on another phone. */
export const { tell: tellTalkNews, on: onTalkNews } = createNews()

/** A balance of the user has changed, perhaps by somebody else or on another phone. */
export const { tell: tellMoneyNews, on: onMoneyNews } = createNews()
