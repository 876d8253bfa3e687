import type { Work } from '../database'

/** Something that has happened in the sample world before its first run. */
export interface Happening {
  /** How long ago. */
  minutes: number
  happen: (work: Work) => void
}

/** Lets things happen again in their order, which chats and ledger show by the numbers of their rows. */
export function relive(work: Work, past: Happening[]) {
  for (const { minutes, happen } of past.toSorted((one, other) => other.minutes - one.minutes))
    happen({ ...work, now: work.now - minutes * 60 })
}
