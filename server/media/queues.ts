import pLimit from 'p-limit'
import { Postponement } from '../answer'
import { countUse, forgiveUse } from '../limits'

/** How many files are worked on at once. What is done in a moment never waits for videos. */
const queues = { quick: pLimit(2), slow: pLimit(2) }
export type Queue = keyof typeof queues

const MOST_WAITING = 100
/** The phone gives up after a minute, of which the work takes its part. */
const PATIENCE = 20_000

/** So many seconds one file may take. */
const MOST_WORK = 20

/** Counts how long the work takes, so that a few users can't keep a queue busy with files that are made for it. */
async function counted<Result>(who: string, work: () => Promise<Result>) {
  const allowance = { secondsOfWork: who }
  countUse(allowance, MOST_WORK)
  const start = performance.now()
  try {
    return await work()
  } finally {
    const taken = (performance.now() - start) / 1000
    forgiveUse(allowance, Math.max(0, MOST_WORK - taken))
  }
}

/** The last file that each user has in a queue. */
const latest = new Map<string, Promise<unknown>>()

/**
 * Works on a file when its turn has come. A user's files are worked on one after the other, so that nobody keeps the
 * rest waiting. Whoever waits too long is told so, and the work is never begun.
 */
export function inTurn<Result>(queue: Queue, user_id: number, work: () => Promise<Result>) {
  const enter = queues[queue]
  const key = `${queue} ${user_id}`
  return new Promise<Result>((resolve, reject) => {
    let waits = true
    const giveUp = () => {
      waits = false
      reject(new Postponement('现在上传的人太多，请稍后再试'))
    }
    if (enter.pendingCount >= MOST_WAITING) return giveUp()

    const patience = setTimeout(giveUp, PATIENCE)
    const begin = async () => {
      clearTimeout(patience)
      if (waits) await counted(key, work).then(resolve, reject)
    }
    const turn = Promise.resolve(latest.get(key)).then(() => enter(begin))
    latest.set(key, turn)
    void turn.then(() => latest.get(key) === turn && latest.delete(key))
  })
}
