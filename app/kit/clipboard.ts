/** Copies a text; resolves false when the system refuses. */
export async function copyText(text: string) {
  if (navigator.clipboard)
    return navigator.clipboard.writeText(text).then(
      () => true,
      () => false,
    )

  // Plain HTTP has no clipboard object.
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
