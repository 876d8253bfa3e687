/** "9999" or "1万": cut, not rounded. */
export const shortCount = (count: number) => (count > 9999 ? `${Math.floor(count / 10_000)}万` : `${count}`)

/** How many "1.2万+" are. */
export function countOf(text: string) {
  const [, number = '0', unit] = /^\s*([\d.]+)(万?)/.exec(text) ?? []
  return Number(number) * (unit ? 10_000 : 1)
}
