import { phoneName } from './phone'

/**
 * The keys an app stores, with the type of their values. Whoever owns a key declares it:
 *
 *     declare module '@/kit/storage' {
 *       interface StoredRecords { chat_record: ChatRecord }
 *     }
 */
// eslint-disable-next-line @typescript-eslint/no-empty-object-type -- filled by declaration merging
export interface StoredRecords {}

type Key = keyof StoredRecords & string

const prefix = `wenlo/${phoneName}/app/`

export function readStored<K extends Key>(key: K): StoredRecords[K] | undefined {
  const text = localStorage.getItem(prefix + key)
  return text === null ? undefined : (JSON.parse(text) as StoredRecords[K])
}

/** A stored list, empty before the first entry. Nothing where something else is stored in its place. */
export function readList<K extends Key>(key: K): StoredRecords[K] | undefined {
  try {
    const stored: unknown = readStored(key) ?? []
    return Array.isArray(stored) ? (stored as StoredRecords[K]) : undefined
  } catch {
    return undefined
  }
}

export function writeStored<K extends Key>(key: K, value: StoredRecords[K]) {
  localStorage.setItem(prefix + key, JSON.stringify(value))
}

export function removeStored(key: Key) {
  localStorage.removeItem(prefix + key)
}

/** Runs when the same phone, open in another window, changes what is stored. */
export function onStoredElsewhere(key: Key, hook: () => void) {
  window.addEventListener('storage', (event) => event.key === prefix + key && hook())
}

function clear(start: string, kept?: string) {
  for (const key of Object.keys(localStorage))
    if (key.startsWith(start) && key !== kept) localStorage.removeItem(key)
}

/** Removes all that the app stored on this phone but drafts and unsent letters; the phone's own state stays. */
export const clearStored = () => clear(prefix, `${prefix}outbox`)

/** Drafts lie apart, under the number of their user, until the account is closed. */
export const draftKey = (waste_id: number, name = '') => `wenlo/${phoneName}/drafts/${waste_id}/${name}`
export const clearDrafts = (waste_id: number) => clear(draftKey(waste_id))

/** What a draft holds. One that can't be read, perhaps from an earlier version of the app, holds nothing. */
export function readDraft<Draft extends object>(key: string): Partial<Draft> {
  try {
    return Object(JSON.parse(localStorage.getItem(key) ?? '{}')) as Partial<Draft>
  } catch {
    return {}
  }
}

/** One that holds nothing goes. */
export function writeDraft(key: string, draft: object) {
  if (!Object.keys(draft).length) return localStorage.removeItem(key)
  try {
    localStorage.setItem(key, JSON.stringify(draft))
  } catch (failure) {
    // The storage is full. Forms and purchases do without.
    console.warn(failure)
  }
}
