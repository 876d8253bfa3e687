/** What phones of all makes can play. A browser records the first one that it is able to. */
const formats = ['audio/mp4;codecs=mp4a.40.2', 'audio/webm;codecs=opus']

interface Recording {
  /** The recording ends by itself after so many seconds. */
  most: number
  /** Ends the recording. One that has not begun yet never begins. */
  signal: AbortSignal
  started: () => void
}

let latest = new AbortController()

/**
 * Records from the microphone, and resolves with the sound at the end or with nothing when it never began.
 * The app has one recorder: a new recording ends the one before. Rejects when there is no microphone to be had.
 */
export async function record({ most, signal, started }: Recording): Promise<Blob | undefined> {
  latest.abort()
  latest = new AbortController()
  const ends = [signal, latest.signal]
  const microphone = await openMicrophone()
  try {
    if (ends.some(({ aborted }) => aborted)) return
    const end = AbortSignal.any([...ends, AbortSignal.timeout(most * 1000)])
    const recorder = new MediaRecorder(microphone, {
      mimeType: formats.find((format) => MediaRecorder.isTypeSupported(format)),
      audioBitsPerSecond: 192_000,
    })
    return await new Promise((resolve, reject) => {
      recorder.onstart = started
      recorder.ondataavailable = ({ data }) => resolve(data)
      recorder.onerror = reject
      end.addEventListener('abort', () => recorder.stop())
      recorder.start()
    })
  } finally {
    for (const track of microphone.getTracks()) track.stop()
  }
}

async function openMicrophone() {
  // Browsers hide the microphone from pages that come over plain HTTP.
  if (!navigator.mediaDevices) throw new Error('No microphone without HTTPS')
  return navigator.mediaDevices.getUserMedia({ audio: { channelCount: 1, sampleRate: 44_100 } })
}
