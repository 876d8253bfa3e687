import { draftKey, readDraft, writeDraft } from '@/kit/storage'
import { useEventListener } from '@vueuse/core'
import { type MaybeRefOrGetter, toValue, watch } from 'vue'
import { useSession } from './session'

type Fields = Record<string, unknown>

const kindOf = (value: unknown) => (Array.isArray(value) ? 'list' : typeof value)

/** What a field gets back. An earlier version of the app may have kept something of another kind. */
function fitting(field: unknown, kept: unknown) {
  if (field === undefined || field === null) return kept
  if (kindOf(kept) !== kindOf(field)) return field
  return kindOf(field) === 'object' ? { ...(field as object), ...(kept as object) } : kept
}

/**
 * Keeps what a user types and chooses, so that it is there again when they next open the form on this phone. Once it is
 * sent, the returned function ends that. A form that is open several times, also in another
 * window, shows the same everywhere.
 *
 *     const form = reactive({ title: '', pictures: [] as string[] })
 *     const forget = keepDraft('suggestion', form)
 *
 * A form that is there for many things names the one it is for. While the name is empty nothing is kept: a form that
 * changes something gets its name once it holds that. Secrets are no part of a draft. Files may be gone from the
 * server when it comes back. When the entries of a list change, the draft needs another name.
 */
export function keepDraft(name: MaybeRefOrGetter<string>, form: object) {
  const { userInfo } = useSession()
  const { waste_id } = userInfo.value
  const fields = form as Fields
  let key = ''
  /** The fields as they were before the user came, each in JSON. */
  let untouched = new Map<string, string | undefined>()
  /** All fields as they were when they last agreed with the draft, in JSON. */
  let agreed = ''

  function begin(name: string) {
    key = name && waste_id ? draftKey(waste_id, name) : ''
    untouched = new Map(Object.entries(fields).map(([field, value]) => [field, JSON.stringify(value)]))
    if (key) show()
  }
  watch(() => toValue(name), begin, { immediate: true, flush: 'sync' })

  function show() {
    const draft = readDraft<Fields>(key)
    for (const [field, before] of untouched) {
      const value: unknown = before && JSON.parse(before)
      const wanted = field in draft ? fitting(value, draft[field]) : value
      if (JSON.stringify(wanted) !== JSON.stringify(fields[field])) fields[field] = wanted
    }
    agreed = JSON.stringify(fields)
  }

  function save() {
    // What changes once they have signed out is not theirs.
    if (!key || userInfo.value.waste_id !== waste_id) return
    const now = JSON.stringify(fields)
    if (now === agreed) return
    agreed = now
    const touched = Object.entries(fields).filter(
      ([field, value]) => JSON.stringify(value) !== untouched.get(field),
    )
    write(Object.fromEntries(touched))
  }
  watch(() => form, save, { deep: true })

  let writing = false
  function write(draft: Fields) {
    writing = true
    writeDraft(key, draft)
    // Browsers tell other windows only.
    dispatchEvent(new StorageEvent('storage', { key }))
    writing = false
  }
  useEventListener('storage', (event) => {
    if (event.key === key && !writing) show()
  })

  return () => write({})
}
