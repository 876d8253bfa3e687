/** Star coins, each of which costs a yuan. */
export const rechargeData = [10, 20, 50, 100, 200]

/** The tile behind the packages, for an amount of the user's own. */
export const OTHER_AMOUNT = rechargeData.length

/** The smallest package with more coins than are missing; the largest may also just be enough. */
export function packageFor(difference: number) {
  if (difference === rechargeData.at(-1)) return rechargeData.length - 1
  const larger = rechargeData.findIndex((coins) => coins > difference)
  return larger < 0 ? OTHER_AMOUNT : larger
}
