import { existsSync } from 'node:fs'
import { mkdir, readFile, rename, rm } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import pLimit from 'p-limit'
import { logError } from '../log'
import { ffmpeg } from './ffmpeg'
import { onePicture } from './store'

/** What a phone shows in half its width, at the sharpness of its screen. */
const WIDTH = 540

/** One at a time, so that uploads go on beside it. */
const inTurn = pLimit(1)

const isPhoto = /^(\/[\w-][\w.-]*)+\.jpg$/

/**
 * Small copies of photos, each made once and kept in a folder. Nobody waits for one: whoever asks first gets the photo
 * itself. There is one size, so strangers can't ask for more copies than there are photos.
 */
export function smallPictures(folder: string) {
  const begun = new Set<string>()

  async function make(from: string, to: string) {
    // Its camera was held on its side, which a copy would no longer tell.
    if ((await readFile(from)).includes('Exif\0\0')) return
    await mkdir(dirname(to), { recursive: true })
    const making = ['-vf', `scale='min(${WIDTH},iw)':-2`, '-q:v', '5', ...onePicture]
    const unfinished = `${to}.new.jpg`
    const made = await ffmpeg({ from, reading: ['-f', 'jpeg_pipe'], making, to: unfinished })
    if (made) await rename(unfinished, to)
    else await rm(unfinished, { force: true })
  }

  /** Whether there is a small copy of a photo, which lies in one of the folders. Otherwise one is made. */
  return (path: string, folders: string[]) => {
    if (!isPhoto.test(path)) return false
    const photo = folders.map((folder) => join(folder, path)).find((file) => existsSync(file))
    if (!photo) return false
    const copy = join(folder, path)
    if (existsSync(copy)) return true
    if (!begun.has(photo)) {
      begun.add(photo)
      inTurn(() => make(photo, copy)).catch(logError)
    }
    return false
  }
}
