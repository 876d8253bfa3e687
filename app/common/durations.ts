const partsOf = (seconds: number) =>
  [Math.floor(seconds / 3600), Math.floor(seconds / 60) % 60, seconds % 60] as const

/** How long somebody has talked: "01:05", and "01:02:05" from an hour on. */
export function secondsToHms(seconds: number) {
  const [hours, ...rest] = partsOf(seconds)
  return (hours ? [hours, ...rest] : rest).map((part) => String(part).padStart(2, '0')).join(':')
}

/** A time in a video, where hours have no leading zero: "01:15", and "1:02:05". */
export const secondToTime = (time: number) => secondsToHms(Math.floor(time)).replace(/^0(?=\d:\d\d:)/, '')

/** The time between two moments in Unix seconds: "1时2分5秒", without parts that are 0. */
export function timestampDifference(start: number, end: number) {
  const units = ['时', '分', '秒']
  return partsOf(Math.abs(end - start))
    .map((part, i) => (part ? `${part}${units[i]}` : ''))
    .join('')
}

/** Milliseconds with all their parts, also those that are 0: "1天0时2分5秒". */
export function remainTime(ms: number) {
  const [hours, minutes, seconds] = partsOf(Math.floor(ms / 1000))
  return `${Math.floor(hours / 24)}天${hours % 24}时${minutes}分${seconds}秒`
}
