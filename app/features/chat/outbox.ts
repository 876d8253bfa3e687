import type { Sent } from '#contract/call'
import type { AppCalls } from '#contract/calls'
import type { ChatLetter } from '#contract/letter'
import type { ChatRecord, CrowdRecord } from '#contract/push'
import { endFailure, ServerFailure } from '@/common/failures'
import { direct } from '@/common/http'
import { useSession } from '@/common/session'
import { readStored, removeStored, writeStored } from '@/kit/storage'
import { createEventHook, until, useIntervalFn } from '@vueuse/core'
import { computed, ref, watch } from 'vue'

// All letters on their way to the server, in the order in which they were written. They outlive the page that
// they were written on, and the app.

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

const { userInfo, hasLogin } = useSession()

const letters = ref((readStored('outbox') ?? []).map(withCall))

/** A stored letter without a call belongs to a chat of two. */
function withCall(letter: Unsent): Unsent {
  const { obj_id: obj_waste_id, session_code } = letter.record as ChatRecord
  return letter.path
    ? letter
    : { ...letter, path: 'letter/chatadd', body: { ...letter.body, obj_waste_id, session_code } }
}

// A session that lapses empties the storage. What was written stays all the same.
watch(
  [letters, hasLogin],
  () => (letters.value.length ? writeStored('outbox', letters.value) : removeStored('outbox')),
  { deep: true },
)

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
    letter.refusal = msg || '发送失败'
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
    for (const letter of fresh) letter.waits = waits
    // Further tries are quiet.
    if (fresh.length) endFailure(failure)
  } finally {
    sending.delete(talk)
  }
}

/** Sends what waits as soon as there is a server for it, as long as the app runs. */
export function keepSending() {
  const sendWaiting = () => unsent.value.forEach(({ talk }) => void sendAll(talk))
  useIntervalFn(sendWaiting, 3000, { immediateCallback: true })
}

/** Resolves when the letter has left, or when it is clear why it stays. */
export async function send(letter: Unsent): Promise<Readonly<Unsent>> {
  letters.value.push(letter)
  const sent = letters.value.at(-1)!
  void sendAll(sent.talk)
  await until(() => sent.waits || sent.refusal || !letters.value.includes(sent)).toBeTruthy()
  return sent
}

export function sendAgain(letter: Unsent) {
  letter.waits = undefined
  letter.refusal = undefined
  void sendAll(letter.talk)
}

/** Answers false when the letter has left already. */
export function discard(letter: Unsent) {
  const held = letters.value.length
  letters.value = letters.value.filter((other) => other !== letter)
  return letters.value.length < held
}
