import { usePageShown } from '@/kit/pages'
import { createEventHook, useThrottleFn } from '@vueuse/core'
import { watch } from 'vue'

/** Something on the server has changed that pages show. */
function createNews() {
  const news = createEventHook<[]>()
  return {
    tell: () => void news.trigger(),
    /**
     * Runs when that has changed while the page is shown; a flood of changes counts as one. It also runs each time the
     * page is shown again: what lay above it may have changed that, however the user came back.
     */
    on(hook: () => unknown) {
      const shown = usePageShown()
      // Of a flood the last one follows later, when the page may have gone.
      const follow = useThrottleFn(() => shown.value && hook(), 1000, true)
      const look = () => shown.value && follow()
      news.on(look)
      watch(shown, look)
    },
  }
}

/** Some conversation has a new letter, or was read on another phone. */
export const { tell: tellTalkNews, on: onTalkNews } = createNews()

/** A balance of the user has changed, perhaps by somebody else or on another phone. */
export const { tell: tellMoneyNews, on: onMoneyNews } = createNews()

/**
 * Something has gone on that the user waits for or has to do with: an operator has decided, somebody else has answered,
 * or its time is over. Pages that show how it stands load that anew.
 */
export const { tell: tellMatterNews, on: onMatterNews } = createNews()
