import { expect, it } from 'vitest'
import { ffmpeg } from './ffmpeg'

const film = 'server/assets/videos/sunset-sail.mp4'
const once = { from: film, making: ['-frames:v', '1'] }

it('ends what never does, and opens the next file', async () => {
  const endless = { from: film, reading: ['-stream_loop', '-1'], making: [], seconds: 1 }
  expect(await Promise.all([ffmpeg(endless), ffmpeg(once)])).toEqual([
    undefined,
    expect.stringMatching(/frame= *1 /),
  ])
})

it('gives a file no more memory than videos need', async () => {
  // One ear hears the sound later, so the program keeps that many samples of four bytes.
  const delay = (samples: number) =>
    ffmpeg({
      from: film,
      making: ['-vn', '-af', `aformat=channel_layouts=stereo,adelay=0|${samples}S`, '-t', '1'],
    })
  expect(await delay(100_000_000)).toContain('time=00:00:01')
  expect(await delay(400_000_000)).toBeUndefined()
})

it('tells a fault of this computer from a broken file', async () => {
  await expect(ffmpeg({ ...once, to: '/none/cover.jpg' })).rejects.toThrow('ENOENT')
})
