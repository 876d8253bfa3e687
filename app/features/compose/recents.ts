import type { Emoji } from '#contract/emojis'
import { readStored, removeStored, type StoredRecords, writeStored } from '@/kit/storage'
import { type Ref, shallowRef } from 'vue'

declare module '@/kit/storage' {
  interface StoredRecords {
    /** Emoji that were used, the first one first. */
    nowTimeEmojiList: Emoji[]
    /** The addresses of pictures that were sent along with texts, the first one first. */
    nowImage: string[]
    /** The addresses of saved pictures. */
    likeImage: string[]
  }
}

type Key = 'nowTimeEmojiList' | 'nowImage' | 'likeImage'

/** A list on this phone that holds each entry once. */
function storedList<K extends Key>(key: K) {
  type Item = StoredRecords[K][number]
  const items = shallowRef([]) as Ref<Item[]>
  const idOf = (item: Item) => (typeof item === 'string' ? item : item.alt)

  function load() {
    items.value = readStored(key) ?? []
  }
  function store(list: Item[]) {
    items.value = list
    writeStored(key, list as StoredRecords[K])
  }

  return {
    items,
    load,
    add(item: Item) {
      load()
      if (!items.value.some((other) => idOf(other) === idOf(item))) store([...items.value, item])
    },
    remove(item: Item) {
      load()
      store(items.value.filter((other) => idOf(other) !== idOf(item)))
    },
    clear() {
      items.value = []
      removeStored(key)
    },
  }
}

const recentEmoji = storedList('nowTimeEmojiList')
const recentPictures = storedList('nowImage')
const savedPictures = storedList('likeImage')

/** What all composers of the app offer first. */
export function useRecents() {
  for (const list of [recentEmoji, recentPictures, savedPictures]) list.load()
  return { recentEmoji, recentPictures, savedPictures }
}
