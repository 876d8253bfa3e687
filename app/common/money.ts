// Star coins as the app counts them. Binary fractions make 3 × 0.1 slightly more than 0.3, so results are
// taken to 15 digits, which they hold exactly, before they are rounded up.

const cents = (amount: number) => Math.ceil(Number((amount * 100).toPrecision(15)))

/** What a number of pieces costs, raised to the next cent. */
export const costOf = (price: number | string, number: number | string) =>
  cents(Number(price) * Number(number)) / 100

/** What is left of an amount without another one. */
export const minus = (amount: number, other: number) => (cents(amount) - cents(other)) / 100

/** How many star coins a balance lacks for a cost; 0 when it is enough. */
export const missingFor = (cost: number, balance: number | string) =>
  Math.max(0, minus(cost, Number(balance)))
