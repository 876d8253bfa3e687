import { showToast } from '@/kit/messages'
import { goBack, openPage, pageBelow } from '@/kit/pages'

/** Opens a page; a page that can't be opened is told in a toast. Resolves whether it opened. */
export function visit(address: string, options?: Parameters<typeof openPage>[1]) {
  return openPage(address, options).then(
    () => true,
    (error: Error) => {
      showToast(error.message)
      return false
    },
  )
}

/** Goes back and calls a method of the page below, if that page exposes one of this name. */
export function goBackAnd(method: string) {
  const below = pageBelow()?.[method]
  goBack()
  if (typeof below === 'function') below()
}
