/** A number of bytes as "1023B", "1.00KB" and so on. */
export function sizeText(bytes: number) {
  if (bytes < 1024) return `${bytes}B`
  const units = ['KB', 'MB', 'GB']
  const unit = units.findIndex((_, place) => bytes < 1024 ** (place + 2))
  const place = unit < 0 ? 2 : unit
  return `${(bytes / 1024 ** (place + 1)).toFixed(2)}${units[place]}`
}
