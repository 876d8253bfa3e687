import type { ChatFrame, ChatFrameSent } from '#contract/frames'
import type { ChatLetter } from '#contract/letter'
import type { ChatRecord, CrowdRecord } from '#contract/push'
import { useSession } from '@/common/session'
import { now } from '@/kit/clock'
import { onPageHide, onPageShow } from '@/kit/pages'
import { useSocket } from '@/kit/socket'
import { appServer, chatServer } from '@/settings'
import { createEventHook } from '@vueuse/core'
import { computed, inject, type InjectionKey, provide, ref, watch } from 'vue'
import { useDraft } from './draft'
import { type LoadLetters, useLetters } from './letters'
import * as outbox from './outbox'
import { bodyOf, draftLetter, type LetterBody, type Writing } from './writing'

/** In what a private and a group conversation differ. */
interface ConversationMode {
  /** Names the conversation on this phone. */
  name: string
  /** Opens the conversation. */
  record: () => ChatRecord | CrowdRecord
  load: LoadLetters
  /** The call that stores a letter here. */
  store: (body: LetterBody) => Pick<outbox.Unsent, 'path' | 'body'>
  /** Here pictures, places and the like take along the text that was just begun. */
  takesDraft?: boolean
  /** The call that takes a share out of a red packet here. */
  claim: 'letter/receiveredpacket' | 'letter/receivecrowdredpacket'
  /** What the address of the socket tells beside who asks, for each connection anew. */
  query: () => Record<string, string>
  /** The frame that tells the others of a stored letter. */
  relay: (letter: ChatLetter) => ChatFrameSent
  /** What a frame means here; it answers the letter that the frame brings, if any. */
  hear: (frame: ChatFrame) => ChatLetter | undefined
}

interface Row {
  /** Stays the same while a new letter is being stored. */
  key: string
  letter: ChatLetter
  /** Of a letter that is not stored yet. */
  unsent?: outbox.Unsent
}

const keyOf = ({ id, initiate_user_id, draft_id }: ChatLetter) =>
  draft_id ? `${initiate_user_id}/${draft_id}` : String(id)

/** A conversation: its letters, its socket, and the one way to send. */
function createConversation(mode: ConversationMode) {
  const { userInfo } = useSession()
  const { letters, add, hear, catchUp, ...history } = useLetters(mode.load)

  /** The newest letters are in view. What arrives below is read once it is seen. */
  const atNewest = ref(true)
  const tellPlace = () => socket.send({ code: 'reading', newest: atNewest.value })
  watch(atNewest, tellPlace)

  const frames = createEventHook<[frame: ChatFrame]>()
  const arrivals = createEventHook<[letter: ChatLetter]>()
  const socket = useSocket<ChatFrameSent, ChatFrame>({
    address() {
      const { waste_id, avatar, token } = userInfo.value
      const query = new URLSearchParams({
        ...mode.query(),
        waste_id: String(waste_id),
        avatar,
        times: String(now() * 1000),
        token,
        server: appServer,
      })
      return `${chatServer}?${query}`
    },
    heartbeat: { frame: { code: 'heartbeat' }, every: 200_000 },
    opened() {
      tellPlace()
      return catchUp()
    },
    heard(frame) {
      const letter = mode.hear(frame)
      if (letter && hear(letter)) void arrivals.trigger(letter)
      void frames.trigger(frame)
    },
  })
  // What arrives on an open line counts as read. What is missed meanwhile comes when the page is seen again.
  onPageShow(socket.open)
  onPageHide(socket.close)
  void history.reload()

  outbox.onStored((letter, talk) => {
    if (talk !== mode.name) return
    // The socket may have been faster, and may already have told what has become of the letter.
    if (!letters.value.some(({ id }) => id === letter.id)) add(letter)
    socket.send(mode.relay(letter))
  })

  /** Oldest first; the letters that are not stored yet come last. */
  const rows = computed(() => {
    const stored = letters.value.map((letter): Row => ({ key: keyOf(letter), letter }))
    const known = new Set(stored.map(({ key }) => key))
    const unsent = outbox.unsent.value
      .filter(({ talk }) => talk === mode.name)
      .map((unsent): Row => ({ key: keyOf(unsent.letter), letter: unsent.letter, unsent }))
    return [...stored, ...unsent.filter(({ key }) => !known.has(key))]
  })

  /**
   * Shows a letter at once and stores it. One that finds no server goes out later, wherever the user is then. One
   * that is refused stays in the list with the reason.
   */
  function store(writing: Writing) {
    const body = bodyOf(writing)
    const letter = { ...draftLetter(body, userInfo.value), ...writing.packet }
    return outbox.send({ talk: mode.name, record: mode.record(), ...mode.store(body), letter })
  }

  const { takeBegun, ...composer } = useDraft(mode.name, store)

  /**
   * Sends what does not come from the composer. The claim of a share and the step of an order go alone: the user only
   * wants these.
   */
  function send(writing: Writing) {
    const goesAlone = !mode.takesDraft || writing.packet?.red_packet_type || writing.orderNote
    return store(goesAlone ? writing : { ...writing, ...takeBegun() })
  }

  return {
    mode,
    rows,
    atNewest,
    ...history,
    send,
    ...composer,
    connected: socket.connected,
    /** Hears each frame of the socket. */
    onFrame: frames.on,
    /** Hears each new letter that the socket brings, and not of those that have only changed. */
    onArrived: arrivals.on,
  }
}

const conversationKey: InjectionKey<ReturnType<typeof createConversation>> = Symbol('conversation')

/** Makes the conversation that a page shows, for all components of the page. */
export function provideConversation(mode: ConversationMode) {
  const conversation = createConversation(mode)
  provide(conversationKey, conversation)
  return conversation
}

/** The conversation of the page that a component belongs to. */
export function useConversation() {
  const conversation = inject(conversationKey)
  if (!conversation) throw new Error('Only a chat page has a conversation')
  return conversation
}
