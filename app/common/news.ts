import { usePageShown } from '@/kit/pages'
import { createEventHook, useThrottleFn } from '@vueuse/core'
import { watch } from 'vue'

/**
 * Something on the server has changed that pages show. With `later` a page also looks anew each time it is shown again:
 * what lay above it may have changed that, however the user came back.
 */
function createNews({ later = false } = {}) {
  const news = createEventHook<[]>()
  return {
    tell: () => void news.trigger(),
    /** Runs when that has changed while the page is shown; a flood of changes counts as one. */
    on(hook: () => unknown) {
      const shown = usePageShown()
      const follow = useThrottleFn(hook, 1000, true)
      news.on(() => shown.value && follow())
      if (later) watch(shown, (now) => now && follow())
    },
  }
}

/**
 * Some conversation has a new letter, or was read on another phone. Pages that list them load anew whenever they are
 * shown.
 */
export const { tell: tellTalkNews, on: onTalkNews } = createNews()

/** A balance of the user has changed, perhaps by somebody else or on another phone. */
export const { tell: tellMoneyNews, on: onMoneyNews } = createNews({ later: true })

/**
 * Something has gone on that the user waits for or has to do with: an operator has decided, somebody else has answered,
 * or its time is over. Pages that show how it stands load that anew.
 */
export const { tell: tellMatterNews, on: onMatterNews } = createNews({ later: true })
