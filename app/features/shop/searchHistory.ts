import { readList, removeStored, writeStored } from '@/kit/storage'
import { shallowRef } from 'vue'

declare module '@/kit/storage' {
  interface StoredRecords {
    /** What was searched for in any of the shops, the newest first. */
    OldKeys: string[]
  }
}

const MOST = 10

/** What the user has searched for. The pages of all shops share it. */
export function useSearchHistory() {
  const words = shallowRef(readList('OldKeys') ?? [])
  return {
    words,
    save(text: string) {
      // Another page may have added to it since.
      const others = (readList('OldKeys') ?? []).filter((word) => word !== text)
      words.value = [text, ...others].slice(0, MOST)
      writeStored('OldKeys', words.value)
    },
    clear() {
      words.value = []
      removeStored('OldKeys')
    },
  }
}
