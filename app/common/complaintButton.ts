import { onTitleButton } from '@/kit/pages'
import { readonly, ref } from 'vue'

/** Turns true when the user taps the title-bar button that files a complaint. */
export function useComplaintButton() {
  const complaint = ref(false)
  onTitleButton(({ signType }) => {
    if (signType === 'complaint') complaint.value = true
  })
  return readonly(complaint)
}
