import { execFile, type ExecFileException } from 'node:child_process'
import { existsSync } from 'node:fs'
import { chmod } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { delimiter, dirname, join } from 'node:path'
import { promisify } from 'node:util'
import pLimit from 'p-limit'
import { settings } from '../settings'

const run = promisify(execFile)

/** The program from the settings or the PATH; otherwise the one that a package carries for this system. */
async function findProgram() {
  const folders = process.env.PATH?.split(delimiter) ?? []
  const installed = settings.ffmpeg ?? folders.map((folder) => join(folder, 'ffmpeg')).find(existsSync)
  if (installed) return installed

  const { resolve } = createRequire(import.meta.url)
  const carrier = resolve(`@ffmpeg-installer/${process.platform}-${process.arch}/package.json`)
  const program = join(dirname(carrier), process.platform === 'win32' ? 'ffmpeg.exe' : 'ffmpeg')
  await chmod(program, 0o755)
  return program
}

let program: Promise<string> | undefined

const inTurn = pLimit(3)

/**
 * Runs ffmpeg and answers its report, or nothing when it can't make sense of the file. The options begin with those for
 * reading: a single thread holds few frames in memory, and no frame is larger than 8K.
 */
export async function ffmpeg(...options: string[]): Promise<string | undefined> {
  program ??= findProgram()
  const bounds = ['-hide_banner', '-nostdin', '-y', '-threads', '1', '-max_pixels', `${7680 * 4320}`]
  try {
    const file = await program
    const { stderr } = await inTurn(() =>
      run(file, [...bounds, ...options], { timeout: 20_000, killSignal: 'SIGKILL', maxBuffer: 16 * 2 ** 20 }),
    )
    return stderr
  } catch (error) {
    const { code, killed } = error as ExecFileException
    const hasRun = typeof code === 'number' || killed
    if (hasRun) return undefined
    throw error
  }
}
