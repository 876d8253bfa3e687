import { draftKey, readDraft, writeDraft } from '@/kit/storage'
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
 * Keeps what a user types and chooses, so that it is there again when the form next opens on this phone. Once it is
 * sent, the returned function ends that; so does signing out.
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
  /** The fields as they were before the user came, in JSON. */
  let untouched = new Map<string, string>()

  function restore(name: string) {
    key = name && waste_id ? draftKey(waste_id, name) : ''
    untouched = new Map(Object.entries(fields).map(([field, value]) => [field, JSON.stringify(value)]))
    if (!key) return
    for (const [field, kept] of Object.entries(readDraft(key)))
      if (field in fields) fields[field] = fitting(fields[field], kept)
  }
  watch(() => toValue(name), restore, { immediate: true, flush: 'sync' })

  function save() {
    // Whoever has signed out leaves no more behind.
    if (!key || userInfo.value.waste_id !== waste_id) return
    const touched = Object.entries(fields).filter(
      ([field, value]) => JSON.stringify(value) !== untouched.get(field),
    )
    writeDraft(key, Object.fromEntries(touched))
  }
  watch(() => form, save, { deep: true })

  return () => writeDraft(key, {})
}
