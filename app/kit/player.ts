/** Ends the sound that plays now. */
let end: (() => void) | undefined

/** Ends whatever plays, before something else is to be heard or recorded. */
export function silence() {
  end?.()
  end = undefined
}

function start(audio: HTMLAudioElement, address: string) {
  audio.src = address
  audio.play().catch((failure: DOMException) => {
    // Stopped before it began, or no sound at all, which the element reports by itself.
    if (!['AbortError', 'NotSupportedError'].includes(failure.name)) throw failure
  })
}

/**
 * A player of sound. It plays what it gets until it gets something else; the app plays one sound at a time.
 * `ended` runs at the end and when the next sound takes over, `failed` when the sound can't be played.
 */
export function createPlayer(ended?: () => void, failed = ended) {
  const audio = new Audio()
  if (ended) audio.addEventListener('ended', ended)
  if (failed) audio.addEventListener('error', failed)

  function stop() {
    audio.pause()
    audio.removeAttribute('src')
  }
  function giveWay() {
    stop()
    ended?.()
  }
  return {
    play(address: string) {
      silence()
      end = giveWay
      start(audio, address)
    },
    stop,
  }
}

let speaker: AudioContext | undefined

function openSpeaker() {
  speaker ??= new AudioContext()
  if (speaker.state !== 'running') void speaker.resume()
  return speaker
}
// Some browsers let nothing sound by itself, except from what a touch has opened.
addEventListener('click', openSpeaker, true)

/** Plays a short sound that tells of something, over whatever else plays. Too late it would tell of nothing. */
export async function playPrompt(address: string) {
  const speaker = openSpeaker()
  const file = await fetch(address)
  const sound = speaker.createBufferSource()
  sound.buffer = await speaker.decodeAudioData(await file.arrayBuffer())
  if (speaker.state !== 'running') return
  sound.connect(speaker.destination)
  sound.start()
}
