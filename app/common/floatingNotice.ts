import { useTimeoutFn } from '@vueuse/core'
import { readonly, ref } from 'vue'

/** A line that floats over the page for a few seconds. A newer one takes its place at once. */
export function useFloatingNotice() {
  const floatingShow = ref(false)
  const floatingMessage = ref({ message: '' })
  const { start: hideLater } = useTimeoutFn(() => (floatingShow.value = false), 6000, { immediate: false })

  function showNotification(notice: { message: string }) {
    floatingMessage.value = notice
    floatingShow.value = true
    hideLater()
  }
  return {
    floatingShow: readonly(floatingShow),
    floatingMessage: readonly(floatingMessage),
    showNotification,
  }
}
