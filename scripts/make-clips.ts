/**
 * Makes the sounds of the sample world: `npx tsx scripts/make-clips.ts`. The tunes are played on plucked strings.
 */
import { rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { ffmpeg } from './ffmpeg'

const assets = resolve(import.meta.dirname, '../server/assets')
const RATE = 44_100

const gameVerse =
  '0+12 16 19 16 7+24 19 16 12 9+21 16 12 16 4+19 - 16 - 5+17 21 24 21 0+19 16 12 16 7+14 16 17 14 0+12 - 7 -'
const gameBridge =
  '9+21 24 21 16 4+19 23 19 16 5+17 21 17 12 0+16 19 16 12 2+14 17 21 17 7+19 23 19 14 7+23 21 19 17 7+14 - 19 -'

/** Notes as steps above the lowest tone, one a beat; "-" rests, "+" joins notes into a chord. */
const tunes: Record<string, { tone: number; beat: number; notes: string; file?: string }> = {
  /** Plays when a letter arrives. */
  prompt: { tone: 523.3, beat: 0.1, notes: '0 7 12', file: 'wenlo/common/prompt-sound.mp3' },
  /** Plays once along with a game of a minute. */
  game: {
    tone: 261.6,
    beat: 0.2,
    notes: [
      ...Array(2).fill(gameVerse),
      gameBridge,
      gameVerse,
      gameBridge,
      gameVerse,
      '0+12+16+24 - - -',
    ].join(' '),
    file: '../../app/static/xiaoxiaole/music.m4a',
  },
  morning: {
    tone: 196,
    beat: 0.3,
    notes: '0+7+12 - 16 14 12 - 7 9 0+9+16 - 12 9 7+11+14 - - - 0+7+12+16 - - -',
  },
  stroll: {
    tone: 174.6,
    beat: 0.26,
    notes: '0+12 7 16 7 5+17 12 16 14 9+12 7 14 12 7+11 2 7 11 0+7+12 - - -',
  },
  rain: { tone: 220, beat: 0.38, notes: '0+12 3 7 15 -2+10 5 14 10 -4+8 3 12 7 -5+7 2 11 - 0+7+12 - -' },
  campfire: { tone: 146.8, beat: 0.34, notes: '0+12+16 - 19 16 5+17 - 21 17 7+14 19 17 14 0+12+16 - - -' },
  seaside: {
    tone: 164.8,
    beat: 0.42,
    notes: '0+7+16 12 19 24 9+16 12 21 16 5+12 17 21 12 7+14 19 23 14 0+7+16+24 - - -',
  },
}

/** A string is noise that runs in a circle and grows softer. */
function pluck(frequency: number, seconds: number) {
  // The length of the circle sets the pitch: 261.6 Hz gives 169 samples, which sound at about
  // 260.9 Hz. The noise is random, so each run makes slightly different files.
  const string = Float32Array.from({ length: Math.round(RATE / frequency) }, () => Math.random() * 2 - 1)
  return Float32Array.from({ length: Math.round(seconds * RATE) }, (_, i) => {
    const here = i % string.length
    const tone = string[here]!
    // Every round replaces a sample by the mean of itself and its neighbour, times 0.997. The mean
    // dulls the sharp noise into a tone, and the factor lets it die away.
    string[here] = 0.4985 * (tone + string[(here + 1) % string.length]!)
    return tone
  })
}

function play({ tone, beat, notes }: (typeof tunes)[string]) {
  const beats = notes.split(' ')
  // The 0.6 seconds let the last beat ring: three beats of 0.1 make a sound of 0.9 seconds.
  const sound = new Float32Array(Math.round((beats.length * beat + 0.6) * RATE))
  for (const [i, chord] of beats.entries()) {
    if (chord === '-') continue
    const start = Math.round(i * beat * RATE)
    for (const [finger, step] of chord.split('+').entries()) {
      // The strings of a chord start 500 samples apart, about 11 milliseconds, like a strum.
      const from = start + finger * 500
      // Twelve steps double the frequency, and negative steps go below the tone. A string rings
      // for 2.4 seconds at most and stops where the sound ends.
      const string = pluck(tone * 2 ** (Number(step) / 12), Math.min(2.4, (sound.length - from) / RATE))
      string.forEach((level, at) => (sound[from + at]! += level * 0.16))
    }
  }
  const end = sound.length
  // Fades out over the last second. A sound shorter than that starts below full loudness.
  return sound.map((level, at) => level * Math.min(1, (end - at) / RATE))
}

const raw = join(tmpdir(), 'wenlo-tune.f32')
for (const [name, tune] of Object.entries(tunes)) {
  // One raw file serves all tunes, because ffmpeg returns only when it is done with it.
  writeFileSync(raw, play(tune))
  const file = join(assets, tune.file ?? `sounds/${name}.m4a`)
  const polish = 'lowpass=5200,aecho=0.8:0.6:38|61:0.25|0.15,loudnorm=I=-18'
  // Needed on both sides: raw samples carry no header that tells their rate, and loudnorm would
  // otherwise leave a higher rate for the output.
  const sampled = ['-ar', String(RATE)]
  ffmpeg(
    ...['-f', 'f32le', ...sampled, '-ac', '1', '-i', raw],
    ...['-af', polish, ...sampled, '-b:a', '56k', file],
  )
}
rmSync(raw)
