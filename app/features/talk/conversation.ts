import type { Answer } from '#contract/call'
import type { ChatFrame, ChatFrameSent } from '#contract/frames'
import type { ChatLetter } from '#contract/letter'
import { onPageHide, onPageShow } from '@/kit/pages'
import { useSocket } from '@/kit/socket'
import { computed, type ComputedRef, inject, type InjectionKey, provide, type Ref } from 'vue'
import { type LoadLetters, useLetters } from './letters'
import { useOutbox } from './outbox'
import { bodyOf, type LetterBody, type Writing } from './writing'

/** In what a private and a group conversation differ. */
export interface TalkMode {
  /** Names the conversation on this phone. */
  name: string
  load: LoadLetters
  store: (body: LetterBody) => Promise<Answer<ChatLetter>>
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
  progress?: 'sending' | 'failed'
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
   * Shows a letter at once and stores it. Resolves false when it was refused: it is gone from the list then, the
   * user has been told why, and whoever wrote it gives the text back. A letter that finds no server stays in the
   * list and is sent again later.
   */
  send: (writing: Writing) => Promise<boolean>
  /** Tries again with all letters that found no server. */
  sendAgain: () => Promise<void>
}

const conversationKey: InjectionKey<Conversation> = Symbol('conversation')

const HEARTBEAT = { frame: { code: 'heartbeat' }, every: 200_000 } as const

const keyOf = ({ id, initiate_user_id, draft_id }: ChatLetter) =>
  draft_id ? `${initiate_user_id}/${draft_id}` : String(id)

/** The conversation that a page shows: its letters, its socket, and the one way to send. */
export function useConversation(mode: TalkMode): Conversation {
  const { letters, hasOlder, loadingOlder, older, catchUp, reload, add, hear } = useLetters(mode.load)
  const outbox = useOutbox(mode.name, mode.store, (letter) => {
    add(letter)
    socket.send(mode.relay(letter))
  })

  const socket = useSocket<ChatFrameSent, ChatFrame>({
    address: mode.socket,
    heartbeat: HEARTBEAT,
    async opened() {
      await catchUp()
      void outbox.sendAgain()
    },
    heard(frame) {
      const letter = mode.hear(frame)
      if (letter) hear(letter)
    },
  })
  void reload()
  onPageShow(socket.open)
  if (!mode.listensWhileHidden) onPageHide(socket.close)

  const rows = computed(() => {
    const stored = letters.value.map((letter): Row => ({ key: keyOf(letter), letter }))
    const known = new Set(stored.map(({ key }) => key))
    const unsent = outbox.unsent.value.map(({ letter, failed }): Row => {
      return { key: keyOf(letter), letter, progress: failed ? 'failed' : 'sending' }
    })
    return [...stored, ...unsent.filter(({ key }) => !known.has(key))]
  })

  const send = (writing: Writing) => outbox.send(bodyOf(writing))
  const { connected } = socket
  const { sendAgain } = outbox
  const conversation = { connected, rows, hasOlder, loadingOlder, older, reload, send, sendAgain }
  provide(conversationKey, conversation)
  return conversation
}

/** The conversation of the page that a component belongs to. */
export function useTalk() {
  const conversation = inject(conversationKey)
  if (!conversation) throw new Error('Only a chat page has a conversation')
  return conversation
}
