import { and, desc, eq } from 'drizzle-orm'
import { Refusal } from '../answer'
import type { Database, Work } from '../database'
import { type Currency, ledger, type Reason } from '../tables/ledger'

interface Account {
  /** A user's internal number. */
  id: number
}

interface Booking {
  /** Who pays; nobody when the money comes from outside. */
  from?: Account
  /** Who gets it; nobody when the service keeps it. */
  to?: Account
  cents: number
  currency?: Currency
  reason: Reason
  memo: string
}

const names: Record<Currency, string> = {
  account_money: '星币',
  account_diamond_currency: '星钻',
  account_common_virtual_price: '星星',
}

/** In cents. */
export function balanceOf(db: Database, { id }: Account, currency: Currency = 'account_money') {
  const newest = db
    .select({ after: ledger.after })
    .from(ledger)
    .where(and(eq(ledger.user_id, id), eq(ledger.currency, currency)))
    .orderBy(desc(ledger.id))
    .limit(1)
    .get()
  return newest?.after ?? 0
}

/**
 * Moves money, the only way in which balances change. Refuses with code 2 when the payer has too few
 * star coins; the refusal also undoes what the same call has written before.
 */
export function book(work: Work, { from, to, cents, currency = 'account_money', reason, memo }: Booking) {
  if (!Number.isSafeInteger(cents) || cents <= 0) throw new RangeError(`Can't book ${cents} cents`)

  const move = (account: Account, change: number) => {
    const before = balanceOf(work.db, account, currency)
    if (before + change < 0)
      throw new Refusal(`${names[currency]}余额不足`, currency === 'account_money' ? 2 : 0)
    const entry = { user_id: account.id, currency, before, after: before + change, reason, memo }
    work.db
      .insert(ledger)
      .values({ ...entry, created_at: work.now })
      .run()
  }
  if (from) move(from, -cents)
  if (to) move(to, cents)
}
