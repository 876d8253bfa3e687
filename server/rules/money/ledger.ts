import { randomInt } from 'node:crypto'
import { and, desc, eq, sql } from 'drizzle-orm'
import { NoticeKind } from '#contract/notice'
import { Refusal } from '../../answer'
import type { Database, Work } from '../../database'
import { readFact, writeFact } from '../../facts'
import { prepared } from '../../queries'
import { holds, ledger, meters, type Purse, purses, type Reason, reasons } from '../../tables/ledger'
import { users } from '../../tables/users'
import { nameOf, userById } from '../account/accounts'
import { isBlocked, isWithinReach } from '../people/blocks'
import { notify } from '../notices'
import { tellOfMoney } from '../push'

interface Account {
  /** A user's internal number. */
  id: number
}

interface Booking {
  /** Who pays; nobody when the money comes from outside. */
  from?: Account
  /** Who gets it; nobody when the service keeps it. */
  to?: Account
  /** Whom it comes from or is for, where it moves no balance of theirs. */
  other?: Account
  cents: number
  currency?: Purse
  reason: Reason
  /** The number of what the reason speaks of: an order, a gift record, a red packet… */
  subject?: string | number
  memo: string
  /** The payer owed it already, so that it doesn't matter what has become of the two. */
  owed?: boolean
}

const names: Record<Purse, string> = {
  account_money: '星币',
  account_diamond_currency: '星钻',
  account_common_virtual_price: '星星',
  rebates: '返佣',
}

/** An amount in a text for users: "￥12.50". */
export const yuan = (cents: number) => `￥${(cents / 100).toFixed(2)}`

/** The same in star coins: "12.5星币". */
export const coins = (cents: number) => `${cents / 100}${names.account_money}`

/** The same with its purse: "12.5星钻", "返佣￥12.50". */
const amountIn = (purse: Purse, cents: number) =>
  purse === 'rebates' ? names[purse] + yuan(cents) : cents / 100 + names[purse]

/** A new number for an order. It begins with the time. */
export const newTradeNumber = ({ now }: Work) => `${now}${randomInt(1e8, 1e9)}`

export const isTradeNumber = (text: string) => /^\d{19}$/.test(text)

/** In cents. */
export function balanceOf(db: Database, { id }: Account, currency: Purse = 'account_money') {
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
 * Each purse that isn't empty, in words. That includes money which waits for a result. It has left a purse, so the
 * user's own rows of the ledger lead to it.
 */
export function ownedMoney(db: Database, { id }: Account) {
  const { reason, subject } = ledger
  const taken = db.selectDistinct({ reason, subject }).from(ledger).where(eq(ledger.user_id, id)).as('taken')
  const isTaken = and(eq(holds.reason, taken.reason), eq(holds.subject, taken.subject))
  const held = db
    .select({ currency: holds.currency, left: holds.left })
    .from(taken)
    .innerJoin(holds, and(isTaken, eq(holds.user_id, id)))
    .all()
  return purses.flatMap((purse) => {
    const waiting = held.filter(({ currency }) => currency === purse)
    const cents = waiting.reduce((sum, { left }) => sum + left, balanceOf(db, { id }, purse))
    return cents ? [amountIn(purse, cents)] : []
  })
}

/** What the order list of a category shows, see `reasons`. */
export const reasonsIn = (category: number) =>
  (Object.keys(reasons) as Reason[]).filter((reason) => reasons[reason].category === category)

const modeOf = prepared(['id'], (db, { id }) =>
  db.select({ young_type: users.young_type }).from(users).where(eq(users.id, id)),
)

/** In youth mode nobody spends anything. */
function expectSpender(db: Database, { id }: Account) {
  if (modeOf(db, { id })?.young_type) throw new Refusal('青少年模式下不能付款或提现')
}

const reachable = prepared(['from', 'to'], (db, { from, to }) =>
  db
    .select({ id: users.id })
    .from(users)
    .where(and(eq(users.id, to), isWithinReach(db, from))),
)

/** Nobody pays for somebody who is gone for them, whatever for. */
export const canPay = (db: Database, from: Account, to: Account) =>
  !!reachable(db, { from: from.id, to: to.id })

/** What one pays others for, as a refusal names it. */
const offers: Partial<Record<Reason, string>> = {
  call: '来电',
  gift: '礼物',
  mentor_order: '订单',
  recharge: '充值',
  red_packet: '红包',
  room: '点歌',
}

/**
 * Looks at both sides. `book` does so by itself: this is for what is paid only later, or elsewhere. Why somebody can't be
 * paid is their own affair.
 */
export function expectPayment(
  db: Database,
  { from, to, reason }: Pick<Booking, 'to' | 'reason'> & { from: Account },
) {
  expectSpender(db, from)
  if (!to || canPay(db, from, to)) return
  const name = nameOf(userById(db, to.id))
  if (isBlocked(db, { by: from, other: to })) throw new Refusal(`${name}在你的黑名单中，请先移出`)
  throw new Refusal(`${name}不接受你的${offers[reason] ?? '付款'}`)
}

/**
 * Moves money, the only way in which balances change, and lets the pages know that show them. Refuses somebody in
 * youth mode who would spend it, a receiver who is gone for the payer, and with code 2 a payer who has too few star
 * coins; the refusal also undoes what the same call has written before.
 */
export function book(work: Work, booking: Booking) {
  const { from, to, other, cents, currency = 'account_money', reason, subject = '', memo, owed } = booking
  if (!Number.isSafeInteger(cents) || cents <= 0) throw new RangeError(`Can't book ${cents} cents`)
  if (from && !owed) expectPayment(work.db, { from, to: to ?? other, reason })

  const move = (account: Account, change: number, partner = other) => {
    const before = balanceOf(work.db, account, currency)
    const kept = change < 0 && currency === 'account_money' ? usedTime(work, account) : 0
    if (before + change < kept)
      throw new Refusal(`${names[currency]}余额不足`, currency === 'account_money' ? 2 : 0)
    const entry = { user_id: account.id, currency, before, after: before + change, other_id: partner?.id }
    work.db
      .insert(ledger)
      .values({ ...entry, reason, subject: String(subject), memo, created_at: work.now })
      .run()
    tellOfMoney(work, account)
  }
  if (from) move(from, -cents, to)
  if (to) move(to, cents, from)
}

/** What money is held for: `{ reason: 'mentor_order', subject: order_code }`. */
type Matter = Required<Pick<Booking, 'reason' | 'subject'>>
const keyOf = ({ reason, subject }: Matter) => ({ reason, subject: String(subject) })

/**
 * Takes money from its payer until it is known who gets it: `settle` and `giveBack` name the same matter. It can be
 * held for again once it is all gone.
 */
export function hold(work: Work, booking: Matter & Omit<Booking, 'to'> & { from: Account }) {
  const { from, other, cents, currency = 'account_money', memo } = booking
  book(work, booking)
  const people = { user_id: from.id, other_id: other?.id ?? null }
  const held = { ...people, currency, left: cents, memo, created_at: work.now }
  const { changes } = work.db
    .insert(holds)
    .values({ ...keyOf(booking), ...held })
    .onConflictDoUpdate({ target: [holds.reason, holds.subject], set: held, setWhere: eq(holds.left, 0) })
    .run()
  if (!changes) throw new RangeError(`Money is held for ${booking.reason} ${booking.subject} already`)
}

interface Share {
  /** Nobody when the service keeps it. */
  to?: Account
  /** By default all that is still held. */
  cents?: number
  /** By default the purse that it came from. */
  currency?: Purse
  memo?: string
}

/**
 * Pays held money to somebody, in whole or in part. If they have closed their account, it returns to its payer. Without a
 * share the service keeps what is left:
 *
 *     settle(work, order, { to: mentor, cents: 2700, memo: '陪玩收入' })
 *     settle(work, order)
 */
export function settle(work: Work, matter: Matter, share?: Share) {
  const { payer, ...money } = release(work, matter, share?.cents)
  // No balance changes, but pages show what has become of the money.
  if (!share?.to) return tellOfMoney(work, payer)
  const { to, currency = money.currency, memo = '' } = share
  if (to.id !== payer.id && userById(work.db, to.id).closed_at) {
    book(work, { ...money, to: payer, memo: '收款人已注销账号，金额已退回' })
    const amount = amountIn(money.currency, money.cents)
    const told = `收款人已注销账号，已退回${amount}（${money.memo}）。`
    return notify(work, payer.id, { classify: NoticeKind.system, memo: told })
  }
  book(work, { ...money, to, currency, other: payer, memo })
}

/** Returns to the payer what is still held, if anything is, and answers the cents. */
export function giveBack(work: Work, matter: Matter, memo: string) {
  const { payer, ...money } = release(work, matter)
  if (money.cents) book(work, { ...money, to: payer, memo })
  return money.cents
}

const isFor = (matter: Matter) => {
  const { reason, subject } = keyOf(matter)
  return and(eq(holds.reason, reason), eq(holds.subject, subject))
}

/** How many cents still wait for a result. */
export const heldFor = (db: Database, matter: Matter) =>
  db.select().from(holds).where(isFor(matter)).get()?.left ?? 0

/** Takes money out of a hold, by default all that is left. */
function release({ db }: Work, matter: Matter, wanted?: number) {
  const { reason, subject } = keyOf(matter)
  const own = isFor(matter)
  const held = db.select().from(holds).where(own).get()
  if (!held) throw new RangeError(`Nothing is held for ${reason} ${subject}`)
  const { left, user_id, other_id, currency, memo } = held
  const cents = wanted ?? left
  if (cents > left) throw new RangeError(`Can't release ${cents} of ${left} cents`)
  db.update(holds)
    .set({ left: left - cents })
    .where(own)
    .run()
  const other = other_id ? { id: other_id } : undefined
  return { reason, subject, payer: { id: user_id }, other, currency, cents, memo }
}

const isAnyRunning = (db: Database) => !!db.select().from(meters).limit(1).get()

const findMeter = prepared(['id'], (db, { id }) => db.select().from(meters).where(eq(meters.user_id, id)))

/** What somebody has to pay so far for time that is still running, in cents. */
function usedTime(work: Work, { id }: Account, until?: number) {
  const meter = findMeter(work.db, { id })
  if (!meter) return 0
  const { started_at, price } = meter
  return Math.ceil((Math.max(0, (until ?? heardUntil(work, started_at)) - started_at) * price) / 60)
}

/** What somebody can spend now, in cents of star coins. */
export const spendable = (work: Work, account: Account) =>
  Math.max(0, balanceOf(work.db, account) - usedTime(work, account))

/** Refuses somebody who could not pay so much now, before anything begins that costs it. */
export function expectFunds(work: Work, account: Account, cents: number, refusal: string) {
  if (cents) expectSpender(work.db, account)
  if (spendable(work, account) < cents) throw new Refusal(refusal, 2)
}

/** Nobody pays for two talks at once. */
export function expectNoMeter(db: Database, { id }: Account, refusal = '你正在进行其他语音通话') {
  if (findMeter(db, { id })) throw new Refusal(refusal)
}

/** Begins to charge somebody by the second; `price` is cents a minute. */
export function startMeter({ db, now }: Work, { id }: Account, price: number) {
  if (price) expectSpender(db, { id })
  expectNoMeter(db, { id })
  if (!isAnyRunning(db)) writeFact(db, 'voices_heard_at', now)
  db.insert(meters).values({ user_id: id, price, started_at: now }).run()
}

/** Lets so many seconds pass for nothing. */
export function pauseMeter({ db }: Work, { id }: Account, seconds: number) {
  const started_at = sql`${meters.started_at} + ${seconds}`
  db.update(meters).set({ started_at }).where(eq(meters.user_id, id)).run()
}

/** The server looks after voices each second. On a busy machine so many may pass. */
const LATE = 3

/**
 * Until when somebody can have been heard who has begun to talk at `since`. That is now, unless the server has not
 * looked after voices for a while: it was off or asleep, or its clock was moved on. Nobody pays for that time.
 */
export function heardUntil({ db, now }: Work, since: number) {
  const seen = Math.max(readFact(db, 'voices_heard_at', 0), since)
  return now - seen > LATE ? seen : now
}

/** Comes after all who ask `heardUntil`. */
export function watchMeters({ db, now }: Work) {
  if (isAnyRunning(db)) writeFact(db, 'voices_heard_at', now)
}

/** Lets everybody who talks go on while the clock is moved on by so many seconds. */
export const talkOn = (db: Database, seconds: number) =>
  writeFact(db, 'voices_heard_at', readFact(db, 'voices_heard_at', 0) + seconds)

/** For how many seconds the balance lasts, counted from when the meter started. Other payments change it. */
export function allowedTime(db: Database, account: Account) {
  const meter = findMeter(db, account)
  return meter?.price ? Math.floor((balanceOf(db, account) * 60) / meter.price) : Number.MAX_SAFE_INTEGER
}

/** Charges for the time since `startMeter`: once, and never more than there is. Answers the cents. */
export function stopMeter(
  work: Work,
  { until, ...booking }: Omit<Booking, 'cents'> & { from: Account; until?: number },
) {
  const { from } = booking
  const cents = Math.min(usedTime(work, from, until), balanceOf(work.db, from))
  work.db.delete(meters).where(eq(meters.user_id, from.id)).run()
  if (cents) book(work, { ...booking, cents, owed: true })
  return cents
}
