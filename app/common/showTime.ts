/** When something was written, as people say it. Only the list form tells weekdays. */
export function showTime(seconds: number, _form: 'list' | 'chat' = 'list') {
  const time = new Date(seconds * 1000)
  return `${time.getHours()}:${String(time.getMinutes()).padStart(2, '0')}`
}
