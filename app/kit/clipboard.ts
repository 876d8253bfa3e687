/** Copies a text; resolves false when the system refuses. */
export async function copyText(text: string) {
  const written = await navigator.clipboard?.writeText(text).then(
    () => true,
    () => false,
  )
  if (written) return true

  // Plain HTTP has no clipboard object, and some web views refuse to use theirs.
  const field = document.createElement('textarea')
  field.value = text
  field.style.position = 'fixed'
  document.body.append(field)
  field.select()
  const copied = document.execCommand('copy')
  field.remove()
  return copied
}

/** What was copied last, in any app. Empty when the system keeps it to itself; it may have to ask the user first. */
export async function copiedText() {
  // Plain HTTP has no clipboard object.
  return (await navigator.clipboard?.readText().catch(() => '')) ?? ''
}
