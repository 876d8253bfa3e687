import { fetchFile } from '../cache'
import { createDrawing } from './drawing'
import { type Movie, readMovie } from './format'

/** A file that takes longer to arrive is given up. */
const patience = 20_000

/**
 * Plays an SVGA animation on a canvas, as large as it fits, and resolves after the last of its loops.
 * Rejects when it can't be loaded, and when the signal ends it.
 */
export async function playAnimation(
  canvas: HTMLCanvasElement,
  url: string,
  loops: number,
  signal: AbortSignal,
) {
  const response = await fetchFile(url, { signal: AbortSignal.any([signal, AbortSignal.timeout(patience)]) })
  if (!response.ok) throw new Error(`The server answered ${response.status} for the animation ${url}`)
  const movie = await readMovie(await response.blob())
  const { fps, frames } = movie.params

  const draw = await createDrawing(canvas, movie)
  const sounds = openSounds(movie)
  try {
    await eachFrame(fps, frames * loops, signal, (frame) => {
      draw(frame % frames)
      for (const sound of sounds) sound.follow(frame % frames)
    })
  } finally {
    for (const sound of sounds) sound.close()
  }
}

/** Shows frames at their own pace; a slow phone leaves some out. */
function eachFrame(fps: number, frames: number, signal: AbortSignal, show: (frame: number) => void) {
  return new Promise<void>((resolve, reject) => {
    const start = performance.now()
    let shown = -1
    function tick(time: number) {
      if (signal.aborted) return reject(signal.reason as Error)
      const frame = Math.max(0, Math.floor(((time - start) / 1000) * fps))
      if (frame >= frames) return resolve()
      if (frame !== shown) show((shown = frame))
      requestAnimationFrame(tick)
    }
    requestAnimationFrame(tick)
  })
}

function openSounds({ audios, images }: Movie) {
  return audios.flatMap(({ audioKey, startFrame, endFrame, startTime }) => {
    const file = images.find(({ key }) => key === audioKey)
    if (!file) return []
    const address = URL.createObjectURL(new Blob([file.value]))
    const sound = new Audio(address)
    let on = false
    return {
      follow(frame: number) {
        if (on === (frame >= startFrame && frame < endFrame)) return
        on = !on
        if (!on) return sound.pause()
        sound.currentTime = startTime / 1000
        void sound.play()
      },
      close() {
        sound.pause()
        URL.revokeObjectURL(address)
      },
    }
  })
}
