/** A time in a video: "01:15", and "1:02:05" from an hour on. */
export function secondToTime(time: number) {
  const seconds = Math.floor(time)
  const two = (part: number) => String(part % 60).padStart(2, '0')
  const hours = Math.floor(seconds / 3600)
  return `${hours ? `${hours}:` : ''}${two(Math.floor(seconds / 60))}:${two(seconds)}`
}
