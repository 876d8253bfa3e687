import { usePageShown } from '@/kit/pages'
import { createEventHook, useThrottleFn } from '@vueuse/core'

const news = createEventHook<[]>()

/** Some conversation has a new letter, or was read on another phone. */
export const tellTalkNews = () => void news.trigger()

/** Runs when conversations have changed while the page is shown; a flood of changes counts as one. */
export function onTalkNews(hook: () => unknown) {
  const shown = usePageShown()
  news.on(useThrottleFn(() => shown.value && hook(), 1000, true))
}
