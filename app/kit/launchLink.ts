import { phoneName } from './phone'

const key = `wenlo/${phoneName}/link`

/**
 * Takes what a link from outside leads to out of the address, where it would open again whenever the app starts. It
 * is kept until somebody is signed in: reading the code in an SMS may make the browser load the app anew.
 */
export function keepLaunchLink() {
  const { hash, pathname, search } = location
  if (!hash) return
  sessionStorage.setItem(key, hash.slice(1))
  history.replaceState(history.state, '', pathname + search)
}

/** The part of the link after its "#", once; otherwise an empty text. */
export function takeLaunchLink() {
  const link = sessionStorage.getItem(key) ?? ''
  sessionStorage.removeItem(key)
  return link
}
