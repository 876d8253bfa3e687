import { onBackKey } from '@/kit/pages'
import type { Ref } from 'vue'

/** What lies open over a page takes the back key first. */
export function closeOnBackKey(show: Ref<boolean>) {
  onBackKey(() => {
    const closes = show.value
    show.value = false
    return closes
  })
}
