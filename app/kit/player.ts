/** One player of sound. It plays what it gets until it gets something else; `ended` runs when it gets to the end. */
export function createPlayer(ended?: () => void) {
  const audio = new Audio()
  if (ended) audio.addEventListener('ended', ended)
  return {
    play(address: string) {
      audio.src = address
      audio.play().catch((failure: DOMException) => {
        // Stopped before it began.
        if (failure.name !== 'AbortError') throw failure
      })
    },
    stop() {
      audio.pause()
      audio.removeAttribute('src')
    },
  }
}
