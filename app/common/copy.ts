import { copyText } from '@/kit/clipboard'
import { showToast } from '@/kit/messages'

/** Copies a text for the user, and says so once it is in the clipboard. */
export async function copy(text: string | number) {
  if (await copyText(String(text))) showToast('复制成功', { icon: 'success' })
}
