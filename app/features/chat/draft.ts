import { keepDraft } from '@/common/drafts'
import { showToast } from '@/kit/messages'
import { onScopeDispose, reactive, toRefs } from 'vue'
import { discard, type Unsent } from './outbox'
import type { Writing } from './writing'

/** What the composer of a conversation holds, how it leaves, and how it comes back. */
export function useDraft(talk: string, send: (writing: Writing) => Promise<Readonly<Unsent>>) {
  const kept = reactive({ text: '', picture: '' })
  keepDraft(`letter ${talk}`, kept)
  const draft = reactive({ show: false, speaking: false, ...toRefs(kept) })
  let closed = false
  onScopeDispose(() => (closed = true))

  /** Sends what the composer holds. Resolves false when it is refused: then the composer gets it back. */
  async function write(written: Writing) {
    const letter = await send(written)
    // With the page the composer has gone; then the text stays in the list.
    if (!letter.refusal || closed) return true
    showToast(letter.refusal)
    return !discard(letter)
  }

  /** Takes a letter that was not sent out of the list, and what was typed back into the composer. */
  function takeBack(letter: Unsent) {
    const { memo, images } = letter.body
    if (!discard(letter) || !(memo || images)) return
    draft.text = memo + draft.text
    draft.picture ||= images ?? ''
    draft.show = true
  }

  /** Hands over the text that was begun, if the bar shows it. What nobody sees stays for later. */
  function takeBegun() {
    if (draft.speaking) return
    const { text } = draft
    draft.text = ''
    return { text }
  }

  return { draft, write, takeBack, takeBegun }
}
