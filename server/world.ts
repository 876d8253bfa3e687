import type { AnswerOf, Call, Sent } from '#contract/call'
import type { adCalls } from '#contract/ads'
import type { AppCalls, ShopCalls } from '#contract/calls'
import type { deskCalls } from '#contract/desk'
import type { signInCalls } from '#contract/signIn'
import type { paymentCalls } from '#contract/money'
import { createApp } from './app'
import { machineTime, moveClock, stopClock } from './clock'
import { openDatabase, transact } from './database'
import { writeFact } from './facts'
import { forgetUses } from './limits'
import { waitingPushes } from './phones/push'
import { sentSms } from './phones/sms'
import { createUser } from './rules/account/accounts'
import { talkOn } from './rules/money/ledger'
import { openSession } from './sessions'
import type { User } from './tables/users'
import { keepUp } from './upkeep'

/**
 * A small world for a test: a database in memory, a clock that moves only when told, and people.
 *
 *     const world = createWorld()
 *     const mei = world.person({ nickname: '小美' })
 *     const { data } = await world.as(mei).call('letter/unread', {})
 */
export function createWorld() {
  stopClock(Date.UTC(2026, 4, 1, 4) / 1000)
  forgetUses()
  const db = openDatabase()
  writeFact(db, 'kept_up_at', machineTime())
  const server = createApp(db)
  const app = {
    /** Answers a request as if it came from an address; without one, from this machine. */
    request: (url: string, init?: RequestInit, remoteAddress = '127.0.0.1') =>
      server.request(url, init, { incoming: { socket: { remoteAddress } } }),
  }

  /** Calls travel through the whole server, as those of a phone on this machine would. */
  function caller<Calls extends Record<keyof Calls, Call>>(root: string, token = '', address?: string) {
    return {
      token,
      async call<Path extends keyof Calls & string>(path: Path, fields: Sent<Calls[Path]>) {
        const request = {
          method: 'POST',
          headers: { token, host: 'localhost', connection: 'keep-alive', 'content-type': 'application/json' },
          body: JSON.stringify(fields),
        }
        const response = await app.request(`${root}/${path}`, request, address)
        if (response.status !== 200) throw new Error(`${path} answered HTTP ${response.status}`)
        return (await response.json()) as AnswerOf<Calls[Path]>
      },
    }
  }

  const signIn = (user: User) => transact(db, (work) => openSession(work, user))

  return {
    db,
    app,
    /** Makes an account; what isn't given gets its usual first value. */
    person: (given: Parameters<typeof createUser>[1] = {}) => transact(db, (work) => createUser(work, given)),
    as: (user: User) => caller<AppCalls>('/api', signIn(user)),
    /** Somebody who isn't signed in. */
    stranger: caller<AppCalls>('/api'),
    strangerFrom: (address: string) => caller<AppCalls>('/api', '', address),
    desk: caller<typeof deskCalls>('/desk/api'),
    shop: caller<ShopCalls>('/shop/api'),
    shopAs: (user: User) => caller<ShopCalls>('/shop/api', signIn(user)),
    /** What WeChat and the carrier on a phone ask of their own services. */
    services: caller<typeof signInCalls>('/outside/sign-in'),
    /** The payment apps of a phone. */
    payment: caller<typeof paymentCalls>('/outside/payment'),
    /** The service of rewarded videos. */
    ads: caller<typeof adCalls>('/outside/ads'),
    /** The texts that a number has received, newest first. */
    sms: (mobile: string) => sentSms(db, mobile),
    /** The notices sent to a phone that "user/savecid" has registered under this client id. */
    pushes: (cid: string) => waitingPushes(db, cid),
    /** Lets seconds pass. */
    wait(seconds: number) {
      talkOn(db, seconds)
      moveClock(seconds)
      keepUp(db)
    },
  }
}
