import type { Emoji } from '#contract/emojis'
import { keepDraft } from '@/common/drafts'
import { readStored, removeStored, type StoredRecords, writeStored } from '@/kit/storage'
import { reactive, type Ref, shallowRef } from 'vue'

declare module '@/kit/storage' {
  interface StoredRecords {
    /** Emoji that were used, the first one first. */
    nowTimeEmojiList: Emoji[]
    /** The addresses of pictures that were sent along with texts, the first one first. */
    nowImage: string[]
    /** The addresses of pictures that an earlier version of the app has saved. */
    likeImage: string[]
  }
}

type Key = 'nowTimeEmojiList' | 'nowImage'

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

/** What all composers of the app offer first. */
export function useRecents() {
  for (const list of [recentEmoji, recentPictures]) list.load()
  return { recentEmoji, recentPictures }
}

/** The pictures that a user keeps for later. They are nowhere else, so they wait for their user as drafts do. */
export function useSaved() {
  const saved = reactive({ pictures: [] as string[] })
  keepDraft('saved', saved)
  saved.pictures.push(...(readStored('likeImage') ?? []))
  removeStored('likeImage')
  return saved
}
