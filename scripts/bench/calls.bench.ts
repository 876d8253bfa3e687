/*
 * Times example calls to the server's endpoints against the crowded database and prints the
 * slowest. One caller gets money and a session first, and that session's token goes with each
 * call. `chosen` supplies fields for calls that need a certain task or order. Calls that were
 * refused are listed by name, and other failures are printed one by one at the end.
 */
import { test } from '@playwright/test'
import { Refusal } from '../../server/answer'
import { caller, examplesOf, tryCall, written } from '../../server/callExamples'
import { appCalls } from '../../server/calls'
import { shop } from '../../server/calls/shop'
import { transact } from '../../server/database'
import { userByAccount } from '../../server/rules/account/accounts'
import { book } from '../../server/rules/money/ledger'
import { openSession } from '../../server/sessions'
import { openGroup } from './crowd'

/**
 * With more rounds the minimum gets steadier, but the whole run takes longer in proportion.
 */
const ROUNDS = 5
const SHOWN = 8

/** Tasks and orders that the crowd's copies make: a task to take, one that the caller has taken, a proof to examine. */
const [offered, taken, proven] = [
  { task_code: 'copy108' },
  { order_sn: 'copy103' },
  { order_sn: 'copy59687' },
]

/** Fields that name those copies. */
const chosen: Record<string, Record<string, unknown>[]> = {
  'task/gettask': [offered],
  'task/claimtasks': [offered],
  'task/applycomplete': [{ ...taken, illustrate: written }],
  'task/taskproof': [taken],
  'task/refuse': [{ ...proven, reasons: written }],
  'task/sureorder': [proven],
}

/** The fastest of some rounds. */
function measure(...asked: Parameters<typeof tryCall>) {
  const rounds = Array.from({ length: ROUNDS }, () => tryCall(...asked))
  // The minimum leaves out rounds that something else held up: of 9, 5.2, 6, 5 and 7 ms it keeps
  // 5. The failure is that of the last round.
  return { time: Math.min(...rounds.map(({ time }) => time)), failure: rounds.at(-1)!.failure }
}

test('calls', () => {
  test.slow()
  const db = openGroup()
  // The 1,000,000 cents, 10,000 in whole money, let the caller pay in calls that cost something.
  const token = transact(db, (work) => {
    const user = userByAccount(db, caller)!
    book(work, { to: user, cents: 1_000_000, reason: 'desk', memo: '' })
    return openSession(work, user)
  })
  // Paths without an entry in `chosen` hand `undefined` to `examplesOf`. One endpoint can yield
  // several examples, hence `flatMap`.
  const measures = [...appCalls, ...shop].flatMap(([path, endpoint]) =>
    examplesOf(path, endpoint.call, chosen[path]).map(({ name, sent }) => ({
      name,
      ...measure(db, token, endpoint, sent),
    })),
  )
  // `toSorted` copies, so `measures` stays in the order of the calls for the two lists below.
  const slowest = measures.toSorted((one, other) => other.time - one.time).slice(0, SHOWN)
  console.log(
    'The slowest calls among 100,000 users, posts and letters:',
    slowest.map(({ name, time }) => `${name} ${time.toFixed(1)} ms`).join('; '),
  )
  const refused = measures.filter(({ failure }) => failure instanceof Refusal)
  console.log(
    'Not measured, as they refused, wait for something slow or need fields in `chosen`:',
    refused.map(({ name }) => name).join(', '),
  )
  // One that fails must not hide the times of all others.
  for (const { name, failure } of measures)
    if (failure && !(failure instanceof Refusal))
      console.log(
        `${name} failed. Is it the server, or do \`promises\` in crowd.ts lack something? ${failure}`,
      )
})
