// What app and shop server must count alike. The calls are in `rebates.ts`.

/** What becomes of an order of an outside shop. */
export const RebateState = { review: 1, confirmed: 2, failed: 3, settled: 4 } as const

/**
 * What an outside shop pays for a goods, in whole fen: of that, the buyer gets a part. `rate` is per mille. Where prices
 * are yuan, a hundred times a price is a whole number only once it is rounded.
 */
export const commissionOf = (price: number, rate: number) =>
  Math.round((Math.round(price) * Math.round(rate)) / 1000)

/** The part of a commission that the buyer gets back, in percent. */
const shares = { pdd_order: 40, tb_order: 40, jd_order: 20 }

export type ShopService = keyof typeof shares

/** So many percent of a commission, both in fen. */
export const partOf = (commission: number, percent: number) => Math.round((commission * percent) / 100)

/** What a commission brings the buyer, both in fen. It doesn't depend on the user. */
export const rebateOf = (service: ShopService, commission: number) => partOf(commission, shares[service])

/** Yuan. */
export const LEAST_PAYOUT = 20

/** Whether an amount of yuan, as it was typed, can be applied for. */
export const isPayout = (typed: string) =>
  /^[1-9]\d{0,10}\.?\d{0,2}$/.test(typed) && Number(typed) >= LEAST_PAYOUT

export const PayoutState = { review: 1, waiting: 2, rejected: 3, paid: 4, withdrawn: 5 } as const
