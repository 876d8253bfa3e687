import { Postponement, Refusal } from './answer'
import { now } from './clock'

/** How often somebody may do something at once, and after how many seconds once more. */
const limits = {
  /** The login page counts down the same minute. */
  codesInARow: [1, 60],
  /** As long as a code holds. */
  codesToNumber: [5, 300],
  codesFromAddress: [60, 20],

  // One address can't use up the guesses at an account, so its owner still gets in from elsewhere: it has fewer at
  // once, and gets them back no faster. A code has 9,000 values, a password many more.
  codeGuessesByAddress: [5, 1800],
  codeGuesses: [15, 1800],
  passwordGuessesByAddress: [10, 120],
  passwordGuesses: [100, 60],
  /** Of the password of youth mode, which has 10,000 values. */
  youngGuesses: [5, 600],
  // Many users may share one address.
  guessesFromAddress: [100, 10],

  signIns: [30, 60],
  /** A call rings once. */
  rings: [1, 60],
  /** That a user makes. */
  calls: [10, 30],
  /** In which somebody's voice is missing, and that cost nothing from their first moment. */
  pauses: [3, 60],
  /** Strangers whom a user writes to, or invites to a group. Answers don't count. */
  approaches: [60, 60],
  /** More than anybody types at a stretch. Each rings a phone, or those of a whole group. */
  letters: [300, 1],
  /** To somebody who has never answered. */
  unanswered: [50, 600],
  /** Each is told to its receivers, or shows on all phones that are there. The app lets a tap follow another as fast. */
  gifts: [60, 0.5],
  /** Of services: each rings a mentor, and costs nothing once it is cancelled. */
  orders: [10, 300],
  /** Payments that a user begins, made or not. */
  payments: [30, 30],
  /** Groups that a user joins: each time all there read of it. */
  joins: [60, 30],
  /** Each tells somebody. */
  follows: [100, 30],
  likes: [200, 5],
  /** People whom a user invites to groups. */
  crowdInvitations: [300, 30],
  /** Of one and the same. */
  repeatedInvitations: [5, 600],
  registrations: [20, 60],
  /** Whoever talks by voice letters sends one after the other for an hour. Large files have a limit of their own. */
  uploads: [100, 3],
  /** Of the files that a user uploads. */
  megabytes: [2000, 30],
  /** That the server works on a user's files. Some are made to take long. */
  secondsOfWork: [120, 5],
  rewardedVideos: [20, 60],
  /** Tags, interests and topics that a user adds to the lists of all. */
  titles: [20, 30],
  crowds: [10, 300],
  comments: [20, 5],
  /** Topics that many have looked at are offered to all. */
  topicViews: [30, 60],
  /** What a user does in a voice room, of which everybody there hears: comments, seats, microphones. */
  roomNews: [30, 1],
  /** Of an anchor to others, whose screens each one covers. */
  invitations: [10, 10],
  /** Formatted texts, also refused ones: to read one takes some time. */
  formattedTexts: [20, 5],
  /** Posts, short videos, and whatever else is published for all. */
  posts: [10, 60],
  /** In the stand-in shops, by anybody on the web. */
  shopOrders: [20, 10],
  /** Goods that a phone tells to have gone to buy. */
  shopChoices: [60, 10],
} satisfies Record<string, [atOnce: number, seconds: number]>

type Uses = Partial<Record<keyof typeof limits, string | number>>

/** When each allowance is whole again, the latest used last. */
const wholeAt = new Map<string, number>()
/** Beyond this the ones that have rested longest are forgotten. */
const KEPT = 100_000

// Nobody has a longer name, and what is made up must not fill the memory.
const keysOf = (uses: Uses) =>
  Object.entries(uses).map(([limit, who]) => ({
    key: `${limit} ${who}`.slice(0, 100),
    rule: limits[limit as keyof Uses],
  }))

/**
 * Slows down whoever guesses or floods: `countUse({ registrations: address })` counts one use more, or several. When any
 * of the limits is used up, it counts none and refuses with the time to wait.
 */
export function countUse(uses: Uses, times = 1) {
  const most = Math.min(...keysOf(uses).map(({ rule: [atOnce] }) => atOnce))
  if (times > most) throw new Refusal(`一次最多${most}个，请分几次`)
  const wait = Math.ceil(secondsToWait(uses, times))
  if (wait > 0)
    throw new Postponement(`操作太频繁，请${wait > 90 ? `${Math.ceil(wait / 60)}分钟` : `${wait}秒`}后再试`)
}

/** The same for what may go on in any case: whether a use has counted. */
export const hasCounted = (uses: Uses) => secondsToWait(uses) <= 0

/** Counts uses, unless there are some seconds to wait. */
function secondsToWait(uses: Uses, times = 1) {
  const time = now()
  const next = keysOf(uses).map(({ key, rule: [atOnce, seconds] }) => {
    const whole = wholeAt.get(key) ?? 0
    // Further ahead than all uses at once can bring it, it is from a clock that has been put back since.
    const at = Math.max(time, whole > time + atOnce * seconds ? 0 : whole) + seconds * times
    return { key, at, wait: at - time - atOnce * seconds }
  })
  const wait = Math.max(...next.map(({ wait }) => wait))
  if (wait > 0) return wait

  for (const { key, at } of next) {
    wholeAt.delete(key)
    wholeAt.set(key, at)
    if (wholeAt.size > KEPT) wholeAt.delete(wholeAt.keys().next().value!)
  }
  return 0
}

/** Takes uses back that have turned out to be right: no guess, no flood. */
export function forgiveUse(uses: Uses, times = 1) {
  for (const { key, rule } of keysOf(uses)) {
    const at = wholeAt.get(key)
    if (at) wholeAt.set(key, at - rule[1] * times)
  }
}

/** Begins anew with some allowances, such as those of guesses at a password that has changed. */
export const forgiveAll = (uses: Uses) => keysOf(uses).forEach(({ key }) => wholeAt.delete(key))

/** For tests and measures, which begin anew each time. */
export const forgetUses = () => wholeAt.clear()
