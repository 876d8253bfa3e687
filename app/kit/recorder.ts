import { promiseTimeout } from '@vueuse/core'
import { showToast } from './messages'
import { silence } from './player'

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
 * Records from the microphone. Resolves at the end with the sound, or with nothing when there is none.
 * The app has one recorder: a new recording ends the one before.
 */
export async function record({ most, signal, started }: Recording): Promise<Blob | undefined> {
  silence()
  latest.abort()
  latest = new AbortController()
  const ends = [signal, latest.signal]
  const microphone = await openMicrophone()
  if (!microphone) return
  try {
    if (ends.some(({ aborted }) => aborted)) return
    // A little longer, so that whoever counts the seconds gets to count the last one.
    const end = AbortSignal.any([...ends, AbortSignal.timeout(most * 1000 + 200)])
    const recorder = new MediaRecorder(microphone, {
      mimeType: formats.find((format) => MediaRecorder.isTypeSupported(format)),
      audioBitsPerSecond: 192_000,
    })
    return await new Promise((resolve, reject) => {
      recorder.onstart = started
      recorder.ondataavailable = ({ data }) => resolve(data.size ? data : undefined)
      recorder.onerror = ({ error }) => reject(error)
      recorder.start()
      // Browsers write sound in pieces. What ends before the first one would hold none.
      const piece = promiseTimeout(200)
      end.addEventListener('abort', () => void piece.then(() => recorder.stop()))
    })
  } finally {
    for (const track of microphone.getTracks()) track.stop()
  }
}

/** The browser has a say of its own, and always refuses a page that came over plain HTTP. */
async function openMicrophone() {
  const audio = { channelCount: 1, sampleRate: 44_100 }
  const microphone = await navigator.mediaDevices?.getUserMedia({ audio }).catch(() => undefined)
  if (!microphone) showToast('请在浏览器设置里允许使用麦克风', { position: 'bottom' })
  return microphone
}
