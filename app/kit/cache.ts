import { phoneName } from './phone'

// Larger files, such as animations and maps, that need not come anew each day.

const DAY = 24 * 3600 * 1000
const name = `wenlo/${phoneName}`

/** Over plain HTTP a browser offers no such store. */
const openStore = async () => ('caches' in window ? caches.open(name) : undefined)

const isFresh = (kept: Response) => Date.now() - Date.parse(kept.headers.get('date') ?? '') < DAY

/** Fetches a file, or takes it from the cache. */
export async function fetchFile(address: string, init?: RequestInit) {
  const store = await openStore()
  const kept = await store?.match(address)
  if (kept && isFresh(kept)) return kept
  const reply = await fetch(address, init)
  // Where there is no room for it, the file comes anew the next time.
  if (reply.ok) store?.put(address, reply.clone()).catch(() => undefined)
  return reply
}

/** How many bytes the kept files take. */
export async function cacheSize() {
  const files = (await (await openStore())?.matchAll()) ?? []
  const blobs = await Promise.all(files.map((file) => file.blob()))
  return blobs.reduce((size, blob) => size + blob.size, 0)
}

export async function clearCache() {
  if ('caches' in window) await caches.delete(name)
}
