import { keepDraft } from '@/common/drafts'
import { showToast } from '@/kit/messages'
import { computed, onScopeDispose, reactive, toRefs, watch } from 'vue'
import { discard, type Unsent } from './outbox'
import type { Writing } from './writing'

/** What the composer of a conversation holds, how it leaves, and how it comes back. */
export function useDraft(talk: string, send: (writing: Writing) => Promise<Readonly<Unsent>>) {
  const kept = reactive({ text: '', picture: '', replaces: [] as string[] })
  keepDraft(`letter ${talk}`, kept)
  /** The text as it was left on this page, not on an earlier visit or in another window. */
  let begun = ''
  const text = computed({
    get: () => kept.text,
    set: (text) => (kept.text = begun = text),
  })
  const draft = reactive({ show: false, speaking: false, ...toRefs(kept), text })
  let closed = false
  onScopeDispose(() => (closed = true))

  // Whoever closes it empty has given up what was taken back.
  watch(
    () => draft.show,
    (show) => show || draft.text || draft.picture || (draft.replaces = []),
  )

  /** Sends what the composer holds. Resolves false when it is refused: then the composer gets it back. */
  async function write(written: Writing) {
    const letter = await send({ ...written, replaces: draft.replaces.splice(0) })
    // With the page the composer has gone; then the text stays in the list.
    if (!letter.refusal || closed) return true
    showToast(letter.refusal)
    return !discard(letter)
  }

  /** Takes a letter that was not sent out of the list and back into the composer. */
  function takeBack(letter: Unsent) {
    const { memo, images, draft_id, replaces } = letter.body
    if (!discard(letter)) return
    draft.text = memo + draft.text
    draft.picture ||= images ?? ''
    // It may have arrived all the same.
    draft.replaces.push(...(replaces ?? []), draft_id!)
    draft.show = true
  }

  /** Hands over the text that was begun here, if the bar still shows it. Any other stays for later. */
  function takeBegun() {
    const text = begun
    if (closed || draft.speaking || !text || draft.text !== text) return
    draft.text = ''
    return { text, replaces: draft.replaces.splice(0) }
  }

  return { draft, write, takeBack, takeBegun }
}
