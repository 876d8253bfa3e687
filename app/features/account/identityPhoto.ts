import { mediaUrl } from '@/common/mediaUrl'
import { useSession } from '@/common/session'
import { computedAsync, useObjectUrl } from '@vueuse/core'
import { computed } from 'vue'

/** Once it has been sent, the server gives a photo to its user only, and a plain picture can't tell who is asking. */
async function load(path: string | Blob) {
  if (path instanceof Blob) return path
  const address = mediaUrl(path)
  if (!address) return ''
  const { token } = useSession().userInfo.value
  const answer = await fetch(address, { headers: { Token: token } }).catch(() => undefined)
  return answer?.ok ? answer.blob() : address
}

/** The address by which the phone shows a photo of the identity card; empty until it is there. */
export function useIdentityPhoto(path: () => string | Blob) {
  const photo = computedAsync(() => load(path()), '')
  const own = useObjectUrl(() => (photo.value instanceof Blob ? photo.value : undefined))
  return computed(() => own.value ?? String(photo.value))
}
