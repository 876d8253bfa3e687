import { gzipSync } from 'node:zlib'

// Cameras write into a photo where and when it was taken, and by whose device. All that others need to know of this is
// which side is up. Plain JavaScript, as all that runs in the sandbox.

/**
 * A copy of a picture that tells nothing beside what it shows. The picture itself isn't coded anew.
 * @param {Buffer} picture
 * @param {string} extension
 * @returns {Buffer}
 */
export function discreet(picture, extension) {
  const parts = partsOf[extension]?.(picture)
  return parts ? Buffer.concat(parts) : picture
}

const partsOf = {
  '.jpg': jpegParts,
  '.png': pngParts,
  '.webp': webpParts,
}

/** The segments that a browser needs to show a JPEG, among those that programs add as they like. */
const needed = /^\xff(\xe0..JFIF|\xe2..ICC_PROFILE|\xee..Adobe|[^\xe0-\xef\xfe])/s

function jpegParts(picture) {
  const text = picture.toString('latin1')
  const marker = /\xff(\xd9|[^\0\xd0-\xd7\xff](?=..))/gs
  const parts = [picture.subarray(0, 2)]
  marker.lastIndex = 2
  let start = marker.exec(text)?.index
  while (start !== undefined && !text.startsWith('\xff\xd9', start)) {
    marker.lastIndex = start + 2 + picture.readUInt16BE(start + 2)
    const next = marker.exec(text)?.index
    const part = picture.subarray(start, next)
    const head = text.slice(start, start + 20)
    if (head.startsWith('Exif\0\0', 4))
      parts.push(Buffer.from('\xff\xe1\0\x22Exif\0\0', 'latin1'), onlyOrientation(part.subarray(10)))
    else if (needed.test(head)) parts.push(part)
    start = next
  }
  // Behind its end some phones add further pictures, or a film.
  return [...parts, Buffer.from('\xff\xd9', 'latin1')]
}

const pngNotes = new Set(['tEXt', 'zTXt', 'iTXt', 'tIME'])

function pngParts(picture) {
  const parts = [picture.subarray(0, 8)]
  for (let at = 8, name = ''; at + 12 <= picture.length && name !== 'IEND';) {
    const end = at + 12 + picture.readUInt32BE(at)
    name = picture.toString('latin1', at + 4, at + 8)
    if (name === 'eXIf') parts.push(pngPart(name, onlyOrientation(picture.subarray(at + 8, end - 4))))
    else if (!pngNotes.has(name)) parts.push(picture.subarray(at, end))
    at = end
  }
  return parts
}

function pngPart(name, content) {
  const body = Buffer.concat([Buffer.from(name), content])
  const length = Buffer.alloc(4)
  length.writeUInt32BE(content.length)
  // A gzip file ends with the same checksum, and the length.
  const checksum = gzipSync(body).subarray(-8, -4).reverse()
  return Buffer.concat([length, body, checksum])
}

const HAS_XMP = 4

function webpParts(picture) {
  const head = Buffer.from(picture.subarray(0, 12))
  const parts = [head]
  const whole = Math.min(picture.length, 8 + picture.readUInt32LE(4))
  for (let at = 12; at + 8 <= whole;) {
    const length = picture.readUInt32LE(at + 4)
    const end = at + 8 + length + (length % 2)
    const part = Buffer.from(picture.subarray(at, end))
    const name = part.toString('latin1', 0, 4)
    if (name === 'VP8X') part[8] &= ~HAS_XMP
    if (name === 'EXIF') {
      const upright = onlyOrientation(part.subarray(part.toString('latin1', 8, 12) === 'Exif' ? 14 : 8))
      parts.push(Buffer.from('EXIF\x1a\0\0\0', 'latin1'), upright)
    } else if (name !== 'XMP ') parts.push(part)
    at = end
  }
  head.writeUInt32LE(parts.reduce((sum, { length }) => sum + length, 0) - 8, 4)
  return parts
}

/** Camera data in the format of all three kinds of pictures, of which only the orientation is left. */
function onlyOrientation(notes) {
  const left = Buffer.from('4d4d002a00000008000101120003000000010001000000000000', 'hex')
  left.writeUInt16BE(orientationOf(notes), 18)
  return left
}

const ORIENTATION = 0x0112
const UPRIGHT = 1

function orientationOf(notes) {
  const view = new DataView(notes.buffer, notes.byteOffset, notes.length)
  const isLittle = notes.toString('latin1', 0, 2) === 'II'
  try {
    const list = view.getUint32(4, isLittle)
    for (let i = 0; i < view.getUint16(list, isLittle); i++) {
      const entry = list + 2 + i * 12
      if (view.getUint16(entry, isLittle) === ORIENTATION) return view.getUint16(entry + 8, isLittle)
    }
  } catch (error) {
    // Browsers can't read it either.
    if (!(error instanceof RangeError)) throw error
  }
  return UPRIGHT
}
