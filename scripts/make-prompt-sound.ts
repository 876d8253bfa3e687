/** Makes the sound that tells of a new letter, two wooden notes: `npx tsx scripts/make-prompt-sound.ts`. */
import { mkdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { dirname, join, resolve } from 'node:path'
import { ffmpeg } from '../server/media/ffmpeg'

const RATE = 44_100
const notes = [
  { at: 0, frequency: 783.99 },
  { at: 0.11, frequency: 1174.66 },
]

/** A bar that is struck: its tone, and two overtones that fade sooner. */
function strike(frequency: number, seconds: number) {
  if (seconds < 0) return 0
  const tone = (times: number, loudness: number, fading: number) =>
    loudness * Math.exp(-seconds * fading) * Math.sin(2 * Math.PI * frequency * times * seconds)
  const touch = Math.min(1, seconds * 400)
  return touch * (tone(1, 0.34, 9) + tone(3.93, 0.08, 26) + tone(9.2, 0.03, 60))
}

const sound = Float32Array.from({ length: RATE * 0.6 }, (_, i) =>
  notes.reduce((sum, { at, frequency }) => sum + strike(frequency, i / RATE - at), 0),
)

const raw = join(tmpdir(), 'wenlo-prompt.f32')
const file = resolve(import.meta.dirname, '../server/assets/wenlo/common/prompt-sound.mp3')
mkdirSync(dirname(file), { recursive: true })
writeFileSync(raw, sound)
const input = ['-f', 'f32le', '-ar', String(RATE), '-ac', '1', '-i', raw]
await ffmpeg(...input, '-af', 'afade=t=out:st=0.45:d=0.15', '-c:a', 'libmp3lame', '-b:a', '64k', file)
rmSync(raw)
