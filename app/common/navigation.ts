import { showToast } from '@/kit/messages'
import { goBack, openPage, pageBelow } from '@/kit/pages'

/** Tells in a toast why a page could not be opened. Resolves whether it opened. */
export function orTell(opening: Promise<void>) {
  return opening.then(
    () => true,
    (error: Error) => {
      showToast(error.message)
      return false
    },
  )
}

/** Opens a page on top of this one; what keeps it closed is told in a toast. */
export const visit = (...page: Parameters<typeof openPage>) => orTell(openPage(...page))

/** A method of the page below; it does nothing if that page exposes none of this name. */
export function methodBelow(name: string) {
  const method = pageBelow()?.[name]
  return (...values: unknown[]) => void (typeof method === 'function' && method(...values))
}

/** Goes back and calls a method of the page below, if that page exposes one of this name. */
export function goBackAnd(name: string, ...values: unknown[]) {
  const method = methodBelow(name)
  goBack()
  method(...values)
}
