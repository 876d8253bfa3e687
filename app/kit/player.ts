/** One player of sound. It plays what it gets until it gets something else. */
export function createPlayer() {
  const audio = new Audio()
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
