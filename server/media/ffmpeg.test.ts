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
  const all = performance.now()
  expect(await ffmpeg({ from: film, making: ['-vf', 'pad=7680:4320,reverse'], seconds: 50 })).toBeUndefined()
  expect(performance.now() - all).toBeLessThan(50_000)
})

it('tells a fault of this computer from a broken file', async () => {
  await expect(ffmpeg({ ...once, to: '/none/cover.jpg' })).rejects.toThrow('ENOENT')
})
