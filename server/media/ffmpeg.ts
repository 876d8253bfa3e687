import { readFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { extname } from 'node:path'
import { Worker } from 'node:worker_threads'

// What strangers send is opened by ffmpeg as WebAssembly, each file in a thread of its own that ends with the work on
// it. A file made to break the program reaches neither this computer nor the next file.

/** The program takes 60 MB, and a second to compile: it is kept while files arrive. */
const KEPT = 60_000
let program: Promise<WebAssembly.Module> | undefined
let forgetting: NodeJS.Timeout | undefined

function loadProgram() {
  clearTimeout(forgetting)
  forgetting = setTimeout(() => (program = undefined), KEPT).unref()
  const file = createRequire(import.meta.url).resolve('@ffmpeg/core/wasm')
  program ??= readFile(file).then((code) => WebAssembly.compile(code))
  return program
}

export interface Task {
  from: string
  /** Options for reading the file. */
  reading?: string[]
  /** Options for what is made of it. */
  making: string[]
  /** The file to make, in the format that its name ends with; otherwise the first one is only tried. */
  to?: string
  /** A picture to copy once the file has been opened, without what its camera has noted. */
  copy?: { from: string; to: string }
  /** The thread is ended after so many seconds. */
  seconds?: number
}

/**
 * Runs ffmpeg and answers its last line on how far it came, or nothing when it can't make sense of the file in time.
 * A single thread holds few frames in memory, and no frame is larger than 8K.
 */
export async function ffmpeg({ from, reading = [], making, to, copy, seconds = 20 }: Task) {
  const made = to && { path: to, name: `made${extname(to)}` }
  const options = [
    ...['-hide_banner', '-threads', '1', '-max_pixels', `${7680 * 4320}`, ...reading, '-i', 'sent'],
    ...[...making, ...(made ? [made.name] : ['-f', 'null', '-'])],
  ]
  const thread = new Worker(new URL('./sandbox.mjs', import.meta.url), {
    workerData: { program: await loadProgram(), from, to: made, copy, options },
    execArgv: [],
  })
  const end = setTimeout(() => thread.terminate(), seconds * 1000)
  try {
    return await new Promise<string | undefined>((resolve, reject) => {
      thread.once('message', resolve).once('error', reject)
      thread.once('exit', () => resolve(undefined))
    })
  } finally {
    clearTimeout(end)
    // Its files are closed only then.
    await thread.terminate()
  }
}
