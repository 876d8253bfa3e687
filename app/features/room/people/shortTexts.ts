const units = [
  { seconds: 86_400, unit: 'd' },
  { seconds: 3600, unit: 'h' },
  { seconds: 60, unit: 'm' },
]

/** How long ago something was, in a sign or two; both times in milliseconds. */
export function liveTime(times: number, now: number) {
  if (Number.isNaN(now - times)) return ''
  // The server's clock may be ahead of the phone's.
  const age = Math.max(0, Math.floor((now - times) / 1000))
  const { seconds, unit } = units.find(({ seconds }) => age > seconds) ?? { seconds: 1, unit: 's' }
  return `${Math.floor(age / seconds)}${unit}`
}

/** An amount of star coins; large ones in ten thousands. */
export const brushMoney = (amount: number) =>
  amount < 10_000 ? `${Math.floor(amount)}` : `${Math.floor(amount / 10_000)}w+`
