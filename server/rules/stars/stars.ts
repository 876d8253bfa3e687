import { eq, sql } from 'drizzle-orm'
import type { Level } from '#contract/levels'
import { NoticeKind } from '#contract/notice'
import { type SignDay, type StarReward, VIDEO_STARS } from '#contract/stars'
import { Refusal } from '../../answer'
import { startOfDay } from '../../clock'
import type { Work } from '../../database'
import type { Reason } from '../../tables/ledger'
import { type User, users } from '../../tables/users'
import { giveCoupon } from './coupons'
import { book } from '../money/ledger'
import { ladders } from '../people/levels'
import { notify } from '../notices'

export const star = '/assets/avatarframe/currency/40/xing40.png'

/** Stars for each day of a round. The last one also brings a coupon; then a new round begins. */
const round = [10, 10, 15, 15, 20, 20, 50]
const SIGN_IN_COUPON = 1

interface Earning {
  stars: number
  reason: Reason
  subject?: string
  memo: string
}

/** Stars count twice: as money that can be spent, and as points that lead to levels and stay. */
export function earnStars(work: Work, user: User, { stars, ...earning }: Earning) {
  book(work, { to: user, cents: stars * 100, currency: 'account_common_virtual_price', ...earning })
  const { common_score } = work.db
    .update(users)
    .set({ common_score: sql`${users.common_score} + ${stars}` })
    .where(eq(users.id, user.id))
    .returning()
    .get()
  for (const level of ladders.common)
    if (level.min_number > common_score - stars && level.min_number <= common_score)
      rewardLevel(work, user, level)
}

/** What each level brings, by its id: an item of the star shop. Everybody begins at the first one. */
const levelGifts: Record<number, number> = { 2: 3, 3: 1, 4: 2, 5: 6, 6: 5, 7: 7 }

function rewardLevel(work: Work, user: User, { id, title }: Level) {
  const gift = giveCoupon(work, user, levelGifts[id]!)
  const memo = `恭喜你升级到“${title}”，获得奖励：${gift.title}，有效期${gift.use_day}天。`
  notify(work, user.id, { classify: NoticeKind.system, memo })
}

export const rewardVideo = (work: Work, user: User) =>
  earnStars(work, user, { stars: VIDEO_STARS, reason: 'daily_task', subject: 'video', memo: '观看视频' })

export const hasSigned = (user: User, now: number) => user.signed_at >= startOfDay(now)

/** The days that a user has signed in a row, up to today or yesterday. */
export const daysInARow = (user: User, now: number) =>
  user.signed_at >= startOfDay(startOfDay(now) - 1) ? user.sign_days : 0

/** The days of the round that the user is in. */
export function signDays(user: User, now: number): SignDay[] {
  const days = daysInARow(user, now)
  // A full round stays until the next day.
  const signed = days && hasSigned(user, now) ? ((days - 1) % round.length) + 1 : days % round.length
  return round.map((virtual_price, i) => ({ is_complete: Number(i < signed), virtual_price, ...pictures(i) }))
}

function pictures(day: number) {
  const name = day === round.length - 1 ? 'coupon' : 'star'
  return { icon: `/assets/stars/${name}.png`, unchecked_icon: `/assets/stars/${name}-pale.png` }
}

/** Signs a user in for today. */
export function signIn(work: Work, user: User): StarReward & { coupon: boolean } {
  const { db, now } = work
  if (hasSigned(user, now)) throw new Refusal('今日已签到')
  const total = daysInARow(user, now) + 1
  db.update(users).set({ signed_at: now, sign_days: total }).where(eq(users.id, user.id)).run()

  const day = (total - 1) % round.length
  const stars = round[day]!
  earnStars(work, user, { stars, reason: 'sign_in', memo: '每日签到' })
  const coupon = day === round.length - 1
  if (coupon) giveCoupon(work, user, SIGN_IN_COUPON)
  return { image: pictures(day).icon, virtual_price: stars, unit: '星星', total, coupon }
}
