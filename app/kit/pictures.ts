import { promiseTimeout } from '@vueuse/core'
import { timeout } from './request'

/** In milliseconds, between two looks whether a picture can be had again. */
const PAUSE = 3000

/** A server elsewhere may show its pictures to everybody, and tell other pages only that it has answered. */
const isAnswered = (address: string) =>
  fetch(address, { mode: 'no-cors', signal: AbortSignal.timeout(timeout) }).then(
    // A proxy speaks for a server that is out of reach.
    ({ status }) => status < 502,
    () => false,
  )

/**
 * Lets a quiet picture stand in for each one that can't be loaded, until the network is back. One that has its own names
 * it: `data-stand-in`.
 */
export function standInForPictures(quiet: string) {
  const standInFor = ({ dataset }: HTMLImageElement) => dataset.standIn ?? quiet
  const isAway = (picture: HTMLImageElement) => picture.src.endsWith(standInFor(picture))
  /** What could not be shown though the server has answered. */
  const spoilt = new WeakMap<HTMLImageElement, string>()

  async function bringBack(picture: HTMLImageElement, address: string) {
    let answered = false
    while (!answered) {
      await promiseTimeout(PAUSE)
      if (!picture.isConnected || !isAway(picture)) return
      answered = await isAnswered(address)
    }
    if (!isAway(picture)) return
    spoilt.set(picture, address)
    picture.src = address
  }

  // Such events don't bubble, hence the capture.
  window.addEventListener(
    'error',
    ({ target: picture }) => {
      if (!(picture instanceof HTMLImageElement) || isAway(picture)) return
      const address = picture.src
      picture.src = standInFor(picture)
      if (spoilt.get(picture) !== address) void bringBack(picture, address)
    },
    true,
  )
}
