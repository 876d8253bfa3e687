import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { crc32 } from 'node:zlib'
import { afterAll, expect, it } from 'vitest'
import { discreet } from './discreet.mjs'
import { ffmpeg } from './ffmpeg'

const folder = mkdtempSync(join(tmpdir(), 'wenlo-photos-'))
afterAll(() => rmSync(folder, { recursive: true }))

const bytes = (text: string) => Buffer.from(text, 'latin1')
const number = (value: number, method: 'writeUInt16BE' | 'writeUInt32BE' | 'writeUInt32LE') => {
  const buffer = Buffer.alloc(method === 'writeUInt16BE' ? 2 : 4)
  buffer[method](value)
  return buffer
}

const place = '31.2304,121.4737'
/** As a phone on its side writes it, its lower bytes first. */
const exif = bytes(`II*\0\x08\0\0\0\x01\0\x12\x01\x03\0\x01\0\0\0\x06\0\0\0\0\0\0\0${place}`)
const xmp = bytes(`http://ns.adobe.com/xap/1.0/\0<GPS>${place}</GPS>`)

const segment = (content: Buffer) =>
  Buffer.concat([bytes('\xff\xe1'), number(content.length + 2, 'writeUInt16BE'), content])
const pngChunk = (name: string, content: Buffer) => {
  const body = Buffer.concat([bytes(name), content])
  return Buffer.concat([number(content.length, 'writeUInt32BE'), body, number(crc32(body), 'writeUInt32BE')])
}
const riffChunk = (name: string, content: Buffer) =>
  Buffer.concat([
    bytes(name),
    number(content.length, 'writeUInt32LE'),
    content,
    Buffer.alloc(content.length % 2),
  ])

/** The same photo as cameras and programs write it. */
const photos: Record<string, (plain: Buffer) => Buffer> = {
  jpg: (plain) =>
    Buffer.concat([
      plain.subarray(0, 2),
      segment(Buffer.concat([bytes('Exif\0\0'), exif])),
      segment(xmp),
      plain.subarray(2),
      bytes(`a film from ${place}`),
    ]),
  png: (plain) =>
    Buffer.concat([
      plain.subarray(0, 33),
      pngChunk('eXIf', exif),
      pngChunk('iTXt', Buffer.concat([bytes('XML:com.adobe.xmp\0\0\0\0\0'), xmp])),
      plain.subarray(33),
    ]),
  webp(plain) {
    const size = bytes('\x3f\0\0\x1f\0\0')
    const parts = [
      riffChunk('VP8X', Buffer.concat([bytes('\x0c\0\0\0'), size])),
      plain.subarray(12),
      riffChunk('EXIF', exif),
      riffChunk('XMP ', xmp),
    ]
    return Buffer.concat([bytes('RIFF'), riffChunk('', Buffer.concat([bytes('WEBP'), ...parts]))])
  },
}

it.each(Object.keys(photos))(
  'tells of a photo in %s which side is up, and nothing else',
  async (extension) => {
    const file = join(folder, `photo.${extension}`)
    const making = ['-vf', 'crop=64:32', '-frames:v', '1']
    await ffmpeg({ from: 'server/assets/avatar/1.jpg', making, to: file })
    const photo = photos[extension]!(readFileSync(file))
    expect(photo.includes(place)).toBe(true)
    const shown = discreet(photo, `.${extension}`)
    expect(shown.includes(place)).toBe(false)
    expect(shown.includes(bytes('\x01\x12\0\x03\0\0\0\x01\0\x06'))).toBe(true)
    expect(discreet(shown, `.${extension}`)).toEqual(shown)
    for (let end = 12; end < photo.length; end++)
      expect(discreet(photo.subarray(0, end), `.${extension}`).includes(place)).toBe(false)

    writeFileSync(file, shown)
    expect(await ffmpeg({ from: file, reading: ['-xerror'], making: [] })).toMatch(/frame= *1 /)
  },
)
