import type { Answer } from '#contract/call'
import type { ChatLetter } from '#contract/letter'
import { endFailure } from '@/common/failures'
import { useSession } from '@/common/session'
import { showToast } from '@/kit/messages'
import { readStored, writeStored } from '@/kit/storage'
import { shallowRef } from 'vue'
import { draftLetter, type LetterBody } from './writing'

declare module '@/kit/storage' {
  interface StoredRecords {
    /** Letters that no server has taken yet, by writer and conversation. */
    unsent_letters: Record<string, LetterBody[]>
  }
}

export interface Unsent {
  body: LetterBody
  /** How the list shows it until it is stored. */
  letter: ChatLetter
  failed: boolean
}

/**
 * Letters on their way to the server, in the order in which they were written. What finds no server waits here,
 * also while the page is closed, until it is sent again.
 */
export function useOutbox(
  conversation: string,
  store: (body: LetterBody) => Promise<Answer<ChatLetter>>,
  stored: (letter: ChatLetter) => void,
) {
  const { userInfo } = useSession()
  const show = (body: LetterBody, failed: boolean) => ({
    body,
    failed,
    letter: draftLetter(body, userInfo.value),
  })
  // Another user of this phone may write to the same people.
  const place = `${userInfo.value.waste_id}/${conversation}`
  const kept = readStored('unsent_letters')?.[place] ?? []
  const unsent = shallowRef<Unsent[]>(kept.map((body) => show(body, true)))
  /** The letters that are being stored, one after the other. */
  let sending: Promise<unknown> | undefined

  function change(letters: Unsent[]) {
    unsent.value = letters
    const all = { ...readStored('unsent_letters'), [place]: letters.map(({ body }) => body) }
    if (!letters.length) delete all[place]
    writeStored('unsent_letters', all)
  }

  /** Answers false when the server refuses the letter, which is gone from here then. */
  async function attempt(body: LetterBody) {
    try {
      const { code, data, msg } = await store(body)
      if (code === 1) stored(data)
      else showToast(msg)
      change(unsent.value.filter((letter) => letter.body !== body))
      return code === 1
    } catch (failure) {
      change(unsent.value.map((letter) => (letter.body === body ? { ...letter, failed: true } : letter)))
      endFailure(failure)
      return true
    }
  }

  /** One at a time, so that letters are stored in the order in which they were written. */
  function inTurn(body: LetterBody) {
    // Without others the request leaves at once, before the list is drawn anew.
    const turn = sending ? sending.then(() => attempt(body)) : attempt(body)
    const last = turn.then(() => {
      if (sending === last) sending = undefined
    })
    sending = last
    return turn
  }

  return {
    unsent,
    send(body: LetterBody) {
      change([...unsent.value, show(body, false)])
      return inTurn(body)
    },
    async sendAgain() {
      const failed = unsent.value.filter((letter) => letter.failed)
      change(unsent.value.map((letter) => ({ ...letter, failed: false })))
      await Promise.all(failed.map(({ body }) => inTurn(body)))
    },
  }
}
