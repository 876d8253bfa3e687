import type { ChatFrame, ChatFrameSent } from '#contract/frames'
import type { ChatLetter } from '#contract/letter'
import type { ChatRecord } from '#contract/push'
import { useSession } from '@/common/session'
import { showToast } from '@/kit/messages'
import { onPageHide, onPageShow } from '@/kit/pages'
import { useSocket } from '@/kit/socket'
import {
  computed,
  type ComputedRef,
  inject,
  type InjectionKey,
  onUnmounted,
  provide,
  reactive,
  type Ref,
} from 'vue'
import { type LoadLetters, useLetters } from './letters'
import * as outbox from './outbox'
import type { Unsent } from './outbox'
import { bodyOf, draftLetter, type Writing } from './writing'

/** In what a private and a group conversation differ. */
export interface TalkMode {
  /** Names the conversation on this phone. */
  name: string
  /** Opens the conversation, and tells the outbox where its letters go. */
  record: () => ChatRecord
  load: LoadLetters
  /** The address of the socket, asked for each connection. */
  socket: () => string
  /** The frame that tells the others of a stored letter. */
  relay: (letter: ChatLetter) => ChatFrameSent
  /** What a frame means here; it answers the letter that the frame brings, if any. */
  hear: (frame: ChatFrame) => ChatLetter | undefined
  /** The socket stays open while another page covers this one. */
  listensWhileHidden: boolean
}

export interface Row {
  /** Stays the same while a new letter is being stored. */
  key: string
  letter: ChatLetter
  /** Of a letter that is not stored yet. */
  unsent?: Unsent
}

export interface Conversation {
  /** Letters of others arrive by themselves. */
  connected: Readonly<Ref<boolean>>
  /** Oldest first; the letters that are not stored yet come last. */
  rows: ComputedRef<Row[]>
  /** The server has older letters, which `older` loads. */
  hasOlder: Ref<boolean>
  loadingOlder: Ref<boolean>
  older: () => Promise<void>
  /** Starts over with the newest letters: something about them has changed. */
  reload: () => Promise<void>
  /**
   * Shows a letter at once and stores it. One that finds no server goes out later, wherever the user is then. One
   * that is refused stays in the list with the reason.
   */
  send: (writing: Writing) => Promise<Readonly<Unsent>>
  /** What the composer holds. */
  draft: { show: boolean; text: string; picture: string }
  /** Sends what the composer holds. Resolves false when it is refused: then the composer gets it back. */
  write: (written: Writing) => Promise<boolean>
  /** Takes a letter that was not sent out of the list, and what was typed back into the composer. */
  takeBack: (letter: Unsent) => void
}

const conversationKey: InjectionKey<Conversation> = Symbol('conversation')

const HEARTBEAT = { frame: { code: 'heartbeat' }, every: 200_000 } as const

const keyOf = ({ id, initiate_user_id, draft_id }: ChatLetter) =>
  draft_id ? `${initiate_user_id}/${draft_id}` : String(id)

/** The conversation that a page shows: its letters, its socket, and the one way to send. */
export function useConversation(mode: TalkMode): Conversation {
  const { userInfo } = useSession()
  const { letters, hasOlder, loadingOlder, older, catchUp, reload, add, hear } = useLetters(mode.load)

  const socket = useSocket<ChatFrameSent, ChatFrame>({
    address: mode.socket,
    heartbeat: HEARTBEAT,
    opened: catchUp,
    heard(frame) {
      const letter = mode.hear(frame)
      if (letter) hear(letter)
    },
  })
  void reload()
  onPageShow(socket.open)
  if (!mode.listensWhileHidden) onPageHide(socket.close)

  outbox.onStored((letter, talk) => {
    if (talk !== mode.name) return
    add(letter)
    socket.send(mode.relay(letter))
  })

  const rows = computed(() => {
    const stored = letters.value.map((letter): Row => ({ key: keyOf(letter), letter }))
    const known = new Set(stored.map(({ key }) => key))
    const unsent = outbox.unsent.value
      .filter(({ talk }) => talk === mode.name)
      .map((unsent): Row => ({ key: keyOf(unsent.letter), letter: unsent.letter, unsent }))
    return [...stored, ...unsent.filter(({ key }) => !known.has(key))]
  })

  function send(writing: Writing) {
    const body = bodyOf(writing)
    const letter = draftLetter(body, userInfo.value)
    return outbox.send({ talk: mode.name, record: mode.record(), body, letter })
  }

  const draft = reactive({ show: false, text: '', picture: '' })
  let closed = false
  onUnmounted(() => (closed = true))

  async function write(written: Writing) {
    const letter = await send(written)
    // With the page the composer has gone; then the text stays in the list.
    if (!letter.refusal || closed) return true
    showToast(letter.refusal)
    return !outbox.discard(letter)
  }

  function takeBack(letter: Unsent) {
    const { memo, images } = letter.body
    if (!outbox.discard(letter) || !(memo || images)) return
    draft.text = memo + draft.text
    draft.picture ||= images ?? ''
    draft.show = true
  }

  const { connected } = socket
  const list = { connected, rows, hasOlder, loadingOlder, older, reload }
  const conversation = { ...list, send, draft, write, takeBack }
  provide(conversationKey, conversation)
  return conversation
}

/** The conversation of the page that a component belongs to. */
export function useTalk() {
  const conversation = inject(conversationKey)
  if (!conversation) throw new Error('Only a chat page has a conversation')
  return conversation
}
