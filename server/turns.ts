import { setImmediate } from 'node:timers/promises'

/** When each may go on who is asking something now. */
const turns = new Map<string | number, Promise<unknown>>()

/** Whoever asks much at once waits for themselves alone: after each of their calls those of others come first. */
export function takeTurn(who: string | number) {
  const own = turns.get(who)
  const next = Promise.resolve(own).then(() => setImmediate())
  turns.set(who, next)
  void next.then(() => turns.get(who) === next && turns.delete(who))
  return own
}
