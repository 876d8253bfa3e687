import type { Sent } from '#contract/call'
import type { AppCalls } from '#contract/calls'
import type { ChatLetter } from '#contract/letter'
import type { ChatRecord, CrowdRecord } from '#contract/push'
import { endFailure, ServerFailure } from '@/common/failures'
import { direct } from '@/common/http'
import { useSession } from '@/common/session'
import { onStoredElsewhere, readStored, writeStored } from '@/kit/storage'
import { createEventHook, until, useIntervalFn } from '@vueuse/core'
import { computed, shallowRef } from 'vue'

// All letters on their way to the server, in the order in which they were written. They outlive the page that
// they were written on, and the app. All windows of a phone share them, and any of them may send them.

/** The calls that store letters. */
type StoringCall = 'letter/chatadd' | 'letter/crowdchatadd'

/** A letter that is not stored yet. */
export interface Unsent {
  /** Names the conversation on this phone. */
  talk: string
  /** Opens the conversation. */
  record: ChatRecord | CrowdRecord
  /** The call that stores the letter, and what it sends. */
  path: StoringCall
  body: Sent<AppCalls[StoringCall]>
  /** How the conversation shows it. */
  letter: ChatLetter
  /** What it waits for, while it is tried again and again. */
  waits?: 'network' | 'session'
  /** Why the server does not take it. It stays until its writer sends it again or takes it back. */
  refusal?: string
}

declare module '@/kit/storage' {
  interface StoredRecords {
    outbox: Unsent[]
  }
}

const { userInfo } = useSession()

const letters = shallowRef<Unsent[]>([])
/** What was stored when this window last looked, in JSON. */
let seen = ''

/** Takes over what another window has changed. */
function follow() {
  const stored = readStored('outbox') ?? []
  if (JSON.stringify(stored) === seen) return
  seen = JSON.stringify(stored)
  letters.value = stored.map(withCall)
}
follow()
onStoredElsewhere('outbox', follow)

/** A stored letter without a call belongs to a chat of two. */
function withCall(letter: Unsent): Unsent {
  const { obj_id: obj_waste_id, session_code } = letter.record as ChatRecord
  return letter.path
    ? letter
    : { ...letter, path: 'letter/chatadd', body: { ...letter.body, obj_waste_id, session_code } }
}

function change(step: (letters: Unsent[]) => Unsent[]) {
  follow()
  letters.value = step(letters.value)
  try {
    writeStored('outbox', letters.value)
    seen = JSON.stringify(letters.value)
  } catch (failure) {
    // The storage is full. As long as the app runs, they are sent all the same.
    console.warn(failure)
  }
}

const isSame = (one: Unsent, other: Unsent) => one.letter.draft_id === other.letter.draft_id

const changeOne = (letter: Unsent, changed: Partial<Unsent>) =>
  change((letters) => letters.map((other) => (isSame(other, letter) ? { ...other, ...changed } : other)))

/** The user's own letters: others may use the same phone. */
export const unsent = computed(() =>
  letters.value.filter(({ letter }) => letter.initiate_user_id === userInfo.value.waste_id),
)

const stored = createEventHook<[letter: ChatLetter, talk: string]>()
/** Hears of each letter that has left the outbox for the server. */
export const onStored = stored.on

async function store(letter: Unsent) {
  const { code, data, msg } = await direct(letter.path, 'post', letter.body)
  if (code !== 1) {
    // The server has looked for what it replaces. The user hears of that once.
    const body = { ...letter.body, replaces: [] }
    changeOne(letter, { refusal: msg || '发送失败', body })
    // What it tells of a call is over, or the server has told it by itself. No further try could send it.
    if (letter.letter.voice_chat_msg) discard(letter)
    return
  }
  discard(letter)
  void stored.trigger(data, letter.talk)
}

/** The conversations whose letters are on their way. */
const sending = new Set<string>()

/**
 * Sends the letters of a conversation one at a time, so that they are stored in the order in which they were
 * written. One at which the server fails holds back those behind it, and no other conversation.
 */
async function sendAll(talk: string) {
  if (sending.has(talk)) return
  sending.add(talk)
  const queue = () => unsent.value.filter((letter) => letter.talk === talk && !letter.refusal)
  try {
    for (let next; (next = queue()[0]);) await store(next)
  } catch (failure) {
    const waits = failure instanceof ServerFailure && failure.statusCode === 401 ? 'session' : 'network'
    const fresh = queue().filter((letter) => letter.waits !== waits)
    for (const letter of fresh) changeOne(letter, { waits })
    // Further tries are quiet.
    if (fresh.length) endFailure(failure)
  } finally {
    sending.delete(talk)
  }
}

/** Sends what waits as soon as there is a server for it, as long as the app runs. */
export function keepSending() {
  const sendWaiting = () => {
    follow()
    unsent.value.forEach(({ talk }) => void sendAll(talk))
  }
  useIntervalFn(sendWaiting, 3000, { immediateCallback: true })
}

/** Resolves when the letter has left, or when it is clear why it stays. */
export async function send(letter: Unsent): Promise<Readonly<Unsent>> {
  change((letters) => [...letters, letter])
  void sendAll(letter.talk)
  const held = computed(() => letters.value.find((other) => isSame(other, letter)))
  return (await until(held).toMatch((held) => !held || !!held.waits || !!held.refusal)) ?? letter
}

export function sendAgain(letter: Unsent) {
  changeOne(letter, { waits: undefined, refusal: undefined })
  void sendAll(letter.talk)
}

/** Whoever closes the account leaves none behind. */
export const discardAll = (waste_id: number) =>
  change((letters) => letters.filter(({ letter }) => letter.initiate_user_id !== waste_id))

/** Answers false when the letter has left already. */
export function discard(letter: Unsent) {
  follow()
  const isHeld = letters.value.some((other) => isSame(other, letter))
  if (isHeld) change((letters) => letters.filter((other) => !isSame(other, letter)))
  return isHeld
}
