import { execFile, type ExecFileException } from 'node:child_process'
import { existsSync } from 'node:fs'
import { chmod } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { delimiter, dirname, join } from 'node:path'
import { promisify } from 'node:util'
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

/** Runs ffmpeg and answers its report, or nothing when it can't make sense of the file. */
export async function ffmpeg(...options: string[]): Promise<string | undefined> {
  program ??= findProgram()
  try {
    const { stderr } = await run(await program, ['-hide_banner', '-nostdin', '-y', ...options], {
      timeout: 60_000,
      maxBuffer: 16 * 2 ** 20,
    })
    return stderr
  } catch (error) {
    const { code, killed } = error as ExecFileException
    const hasRun = typeof code === 'number' || killed
    if (hasRun) return undefined
    throw error
  }
}
