import type { PagedData } from '#contract/call'
import { fromJson } from '#contract/jsonText'
import type { ChatLetter } from '#contract/letter'
import { OrderState } from '#contract/orderStates'
import { shallowRef } from 'vue'

export type LoadLetters = (page: number, pagesize: number) => Promise<PagedData<ChatLetter> | undefined>

const PAGE = 10
const LONG_PAGE = 50

const { waiting, accepted, completed } = OrderState
const open: number[] = [waiting, accepted, completed]

/** Whether a letter brings something that goes on, also while its page is not listening. */
const mayChange = ({ mentor_order, redpacketinfo }: ChatLetter) =>
  open.includes(fromJson(mentor_order)?.state ?? NaN) || (redpacketinfo && !redpacketinfo.expire_day)

/**
 * The newest letters of a conversation without a gap, oldest first and each once. `load` answers pages counted
 * from the newest letter, or nothing when it can't be had; one load runs at a time.
 */
export function useLetters(load: LoadLetters) {
  const letters = shallowRef<ChatLetter[]>([])
  /** The server has older ones. */
  const hasOlder = shallowRef(false)
  /** The newest ones are there. */
  const begun = shallowRef(false)
  /** The server gives none out, for example to somebody who has left the group. */
  const refused = shallowRef(false)
  /** Letters that come by themselves may leave gaps. Up to this one there is none. */
  let complete = 0
  let caughtUp = false
  let round = 0
  let loading: Promise<unknown> = Promise.resolve()
  /** What the socket has brought since a load began. The load may answer later, but what it says is older. */
  let heard: ChatLetter[] = []
  const loadingOlder = shallowRef(false)

  /** Answers how many of them are new. */
  function add(...arrived: ChatLetter[]) {
    const held = new Map(letters.value.map((letter) => [letter.id, letter]))
    const before = held.size
    for (const letter of arrived) held.set(letter.id, letter)
    letters.value = [...held.values()].sort((one, other) => one.id - other.id)
    return held.size - before
  }

  function inTurn<Result>(step: () => Promise<Result>) {
    const turn = loading.then(() => {
      heard = []
      return step()
    })
    loading = Promise.allSettled([turn])
    return turn
  }

  async function loadOlder() {
    const asked = round
    while (hasOlder.value && asked === round) {
      // Letters that have come since push the server's pages on, so the place is counted anew each time.
      const answer = await load(Math.floor(letters.value.length / PAGE) + 1, PAGE)
      if (!answer || asked !== round) return
      hasOlder.value = answer.current_page < answer.last_page
      if (add(...answer.data, ...heard)) return
    }
  }

  /** Loads the newest letters, back to where there is no gap. Answers whether that worked. */
  async function loadNewest() {
    const asked = round
    const missed: ChatLetter[] = []
    for (let step = 0; ; step++) {
      // A short page is mostly enough; after a long absence long ones follow.
      const answer = await (step ? load(step, LONG_PAGE) : load(1, PAGE))
      refused.value = !answer
      if (!answer || asked !== round) return false
      missed.push(...answer.data)
      const last = answer.current_page >= answer.last_page
      if (last || !begun.value) hasOlder.value = !last
      if (last || !begun.value || answer.data.some(({ id }) => id <= complete)) break
    }
    add(...missed, ...heard)
    complete = missed[0]?.id ?? 0
    begun.value = true
    return true
  }

  /** Loads those older letters again that may have changed meanwhile. */
  async function refresh() {
    const asked = round
    const places = letters.value.toReversed().flatMap((letter, place) => (mayChange(letter) ? place : []))
    const pages = new Set(places.map((place) => Math.floor(place / PAGE) + 1))
    // It has just been loaded.
    pages.delete(1)
    for (const page of pages) {
      const answer = await load(page, PAGE)
      if (answer && asked === round) add(...answer.data, ...heard)
    }
  }

  return {
    letters,
    begun,
    refused,
    hasOlder,
    loadingOlder,
    add,
    /**
     * Takes a letter from the socket, which brings all of them in their order while it is open. Answers whether it is a
     * new one.
     */
    hear(letter: ChatLetter) {
      // One that has changed, such as an order that was accepted, may lie further back than the user has been.
      if (letter.id < complete && !letters.value.some(({ id }) => id === letter.id)) return false
      // Before the history is there, nobody can tell a new letter from one that has just been read.
      const isNew = add(letter) > 0 && begun.value
      heard.push(letter)
      if (caughtUp) complete = Math.max(complete, letter.id)
      return isNew
    },
    async older() {
      if (loadingOlder.value) return
      loadingOlder.value = true
      await inTurn(loadOlder).finally(() => (loadingOlder.value = false))
    },
    /** Loads what was missed while the socket was closed. */
    catchUp() {
      caughtUp = false
      return inTurn(async () => {
        // An earlier turn may have ended meanwhile.
        caughtUp = false
        caughtUp = await loadNewest()
        await refresh()
      })
    },
    /** Starts over with the newest page. */
    async reload() {
      round++
      begun.value = false
      letters.value = []
      hasOlder.value = false
      await inTurn(loadNewest)
    },
  }
}
