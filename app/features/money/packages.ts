export interface Package {
  /** Star coins. */
  xb: number
  /** What they cost in yuan. */
  rmb: number
}

export const rechargeData: Package[] = [
  { xb: 10, rmb: 10 },
  { xb: 20, rmb: 20 },
  { xb: 50, rmb: 50 },
  { xb: 100, rmb: 100 },
  { xb: 200, rmb: 200 },
]

/** The tile behind the packages, for an amount of the user's own. */
export const OTHER_AMOUNT = rechargeData.length

/** The smallest package with more coins than are missing; the largest may also just be enough. */
export function packageFor(difference: number) {
  if (difference === rechargeData.at(-1)!.xb) return rechargeData.length - 1
  const larger = rechargeData.findIndex(({ xb }) => xb > difference)
  return larger < 0 ? OTHER_AMOUNT : larger
}
