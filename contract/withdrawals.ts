/** Where money is sent: the values of an account's `type`. */
export const PayoutType = { bank: 0, alipay: 1, wechat: 2 } as const

/** Yuan. */
const [LEAST, MOST] = [10, 200]

/** What keeps an amount of yuan, as it was typed, from being withdrawn. */
export function amountRefusal(money: string) {
  if (!/^([1-9]\d*|(0|[1-9]\d*)\.\d{1,2})$/.test(money)) return '输入的金额不正确!'
  if (Number(money) < LEAST) return `提现金额最低${LEAST}元!`
  if (Number(money) > MOST) return `单笔提现金额最高${MOST}元!`
}

/** What the service keeps of an amount, to the nearest cent. */
export const feeOf = (money: number, percent: number) =>
  Math.round(Math.round(money * 100) * percent * 0.01) / 100
