// @vitest-environment node
import { readFileSync } from 'node:fs'
import { deflateSync } from 'node:zlib'
import { PbfWriter } from 'pbf'
import { expect, test } from 'vitest'
import { readMovie } from './format'

const file = (write: (pbf: PbfWriter) => void) => {
  const pbf = new PbfWriter()
  write(pbf)
  return new Blob([deflateSync(pbf.finish())])
}
const message = (pbf: PbfWriter, number: number, write: (pbf: PbfWriter) => void) =>
  pbf.writeMessage(number, (_, inner) => write(inner), undefined)

function params(pbf: PbfWriter) {
  pbf.writeFloatField(1, 750)
  pbf.writeFloatField(2, 1334)
  pbf.writeVarintField(3, 20)
  pbf.writeVarintField(4, 2)
}

test('reads pictures, frames and shapes, and passes over what it does not know', async () => {
  const movie = await readMovie(
    file((pbf) => {
      pbf.writeStringField(1, '2.0')
      message(pbf, 2, params)
      message(pbf, 3, (image) => {
        image.writeStringField(1, 'rose')
        image.writeBytesField(2, new Uint8Array([137, 80]))
      })
      message(pbf, 4, (sprite) => {
        sprite.writeStringField(1, 'rose')
        message(sprite, 2, (frame) => {
          frame.writeFloatField(1, 0.5)
          message(frame, 3, (transform) => transform.writeFloatField(5, -12))
          message(frame, 5, (shape) => message(shape, 2, (path) => path.writeStringField(1, 'M0 0Z')))
        })
        message(sprite, 2, () => {})
        sprite.writeStringField(99, 'of a later version')
      })
    }),
  )
  expect(movie.params).toEqual({ width: 750, height: 1334, fps: 20, frames: 2 })
  expect(movie.images).toEqual([{ key: 'rose', value: new Uint8Array([137, 80]) }])
  const [shown, hidden] = movie.sprites[0]!.frames
  expect(shown).toMatchObject({
    alpha: 0.5,
    transform: { a: 0, tx: -12 },
    shapes: [{ path: { d: 'M0 0Z' } }],
  })
  expect(hidden).toEqual({ alpha: 0, layout: undefined, transform: undefined, clipPath: '', shapes: [] })
})

test('refuses what is no animation', async () => {
  await expect(readMovie(new Blob(['<html>']))).rejects.toThrow()
  await expect(readMovie(file((pbf) => pbf.writeStringField(1, '2.0')))).rejects.toThrow('without frames')
})

test('reads the gifts of the first run', async () => {
  const { params, sprites } = await readMovie(new Blob([readFileSync('server/assets/gifts/rose.svga')]))
  expect(sprites.every(({ frames }) => frames.length === params.frames)).toBe(true)
})
