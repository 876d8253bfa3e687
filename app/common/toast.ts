import { ask, showToast } from '@/kit/messages'
import { goBack, topPage } from '@/kit/pages'
import { promiseTimeout } from '@vueuse/core'

/** Goes back only if the user has not left the page in the meantime. */
export async function goBackLater(delay: number, leave: () => void = goBack) {
  const page = topPage()
  await promiseTimeout(delay)
  if (topPage()?.id === page?.id) leave()
}

/** A toast that can close the page once it has been read. */
export function toast(title: string, duration?: number, back = false) {
  showToast(title, { duration })
  if (back) void goBackLater(duration ?? 0)
}

/** Tells something that the user has to confirm; with `back` 1 the page closes then. */
export async function model(content: string, back?: number) {
  const page = topPage()
  await ask({ content, cancel: false })
  if (back === 1 && topPage()?.id === page?.id) goBack()
}
