import type { Answer, DataOf, Sent } from '#contract/call'
import type { AppCalls } from '#contract/calls'
import { createApp } from './app'
import { moveClock, now, stopClock } from './clock'
import { openDatabase } from './database'
import { createUser } from './rules/accounts'
import { openSession } from './rules/sessions'
import type { User } from './tables/users'

/**
 * A small world for a test: a database in memory, a clock that moves only when told, and people.
 *
 *     const world = createWorld()
 *     const mei = world.person({ nickname: '小美' })
 *     const { data } = await world.as(mei).call('letter/unread', {})
 */
export function createWorld() {
  stopClock(Date.UTC(2026, 4, 1, 4) / 1000)
  const db = openDatabase()
  const app = createApp(db)

  function callWith(token: string) {
    return async <Path extends keyof AppCalls>(path: Path, fields: Sent<AppCalls[Path]>) => {
      const response = await app.request(`/api/${path}`, {
        method: 'POST',
        headers: { token, 'content-type': 'application/json' },
        body: JSON.stringify(fields),
      })
      if (response.status !== 200) throw new Error(`${path} answered HTTP ${response.status}`)
      return (await response.json()) as Answer<DataOf<AppCalls[Path]>>
    }
  }

  return {
    db,
    app,
    person: (given: Parameters<typeof createUser>[2] = {}) => createUser(db, now(), given),
    as: (user: User) => ({ call: callWith(openSession(db, user, now())) }),
    /** Somebody who isn't signed in. */
    stranger: { call: callWith('') },
    /** Lets seconds pass. */
    wait: moveClock,
  }
}
