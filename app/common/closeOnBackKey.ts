import { shieldFinger } from '@/kit/fingerShield'
import { onBackKey } from '@/kit/pages'
import { type Ref, watch } from 'vue'

/** What lies open over a page takes the back key first. Neither opening nor closing it brings anything under a tap. */
export function closeOnBackKey(show: Ref<boolean>) {
  watch(show, shieldFinger, { immediate: show.value })
  onBackKey(() => {
    const closes = show.value
    show.value = false
    return closes
  })
}
