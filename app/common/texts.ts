// Texts of amounts, times and phone numbers, as many pages need them.

const two = (number: number) => String(number).padStart(2, '0')

/** A text of which only so many characters show, then "..". It does not end with half an emoji. */
export const cut = (text: string, most: number) =>
  text.length > most ? `${text.slice(0, most).replace(/[\uD800-\uDBFF]$/, '')}..` : text

/** The first characters of a text, where there is little room; an emoji is one of them. */
export const ellipsis = (text = '', most = 7) => [...text].slice(0, most).join('')

/** The fields of a record as "key=value", joined by "&". Nothing is encoded. */
export const Obj2Str = (record: Record<string, string | number>) =>
  Object.entries(record)
    .map((field) => field.join('='))
    .join('&')

/** Whether a text is the number of a mobile phone. */
export const isMobile = (text: string) => /^1[3-9]\d{9}$/.test(text)

/** Fen as yuan with two decimals. */
export const keepTwoNum = (fen: number | string) => (Number(fen) / 100).toFixed(2)

/** A price ratio as a Chinese discount: 0.85 gives 9, shown as 9折. */
export const discount = (ratio: number | string) => Math.round(Number((Number(ratio) * 10).toFixed(6)))

/**
 * Unix seconds by a pattern: y year, M month, d day, h hour, m minute, s second, q quarter, S millisecond.
 * The first run of a letter is replaced, padded to two digits when it is longer than one.
 */
export function format(time: number, pattern = 'yyyy-MM-dd hh:mm:ss') {
  const date = new Date(time * 1000)
  const parts: [string, number][] = [
    ['M', date.getMonth() + 1],
    ['d', date.getDate()],
    ['h', date.getHours()],
    ['m', date.getMinutes()],
    ['s', date.getSeconds()],
    ['q', Math.floor(date.getMonth() / 3) + 1],
  ]
  const year = String(date.getFullYear())
  return parts
    .reduce(
      (text, [letter, value]) =>
        text.replace(new RegExp(`${letter}+`), (run) => (run.length > 1 ? two(value) : String(value))),
      pattern.replace(/y+/, (run) => year.slice(-run.length)),
    )
    .replace('S', String(date.getMilliseconds()))
}

/** "01.03", or 0 without a time. */
export const dateFormat = (time: number) => (time > 0 ? format(time, 'MM.dd') : 0)

/** "01-03 09:05", or 0 without a time. */
export const mdtime = (time: number) => (time > 0 ? format(time, 'MM-dd hh:mm') : 0)

/** "2027-01-03 09:05:03", or 0 without a time. */
export const ordertime = (time: number) => (time > 0 ? format(time) : 0)

/** The month and day of an `ordertime` text: "01.03". */
export const mouth = (text: string) => text.slice(5, 10).replace('-', '.')

/** A name without its second character: "林*溪". */
export const nametwo = (name: string) => `${name.slice(0, 1)}*${name.slice(2)}`

/** A number of which only the end shows. */
export const lastfour = (number: string) => '*'.repeat(12) + number.slice(-4)

/**
 * The seconds of a clip from its length as hours, minutes and seconds: "00:00:12.6" gives 13. Clips are shorter
 * than a minute, so the rest does not count. `whole` makes a whole number of them.
 */
export const time_to_sec = (length: string, whole = Math.round) => whole(Number(length.split(':')[2])) || 0
