import { open } from 'node:fs/promises'

export interface Kind {
  extension: string
  /** How ffmpeg reads it. Naming the reader keeps playlists out, which could point it at other files. */
  reader: string
  /** Browsers don't show it, so it is kept as a JPEG. */
  isForeign?: true
  /** A WebP of several pictures, which ffmpeg can't read. */
  isMoving?: true
  /** What the file holds at an offset. */
  marks: [offset: number, text: string][]
}

export const pictureKinds: Kind[] = [
  { extension: 'jpg', reader: 'jpeg_pipe', marks: [[0, '\xff\xd8\xff']] },
  { extension: 'png', reader: 'png_pipe', marks: [[0, '\x89PNG\r\n\x1a\n']] },
  { extension: 'gif', reader: 'gif', marks: [[0, 'GIF8']] },
  {
    extension: 'webp',
    reader: 'webp_pipe',
    isMoving: true,
    marks: [
      [0, 'RIFF'],
      [8, 'WEBPVP8X'],
      [30, 'ANIM'],
    ],
  },
  {
    extension: 'webp',
    reader: 'webp_pipe',
    marks: [
      [0, 'RIFF'],
      [8, 'WEBP'],
    ],
  },
  { extension: 'bmp', reader: 'bmp_pipe', isForeign: true, marks: [[0, 'BM']] },
  { extension: 'tiff', reader: 'tiff_pipe', isForeign: true, marks: [[0, 'II*\0']] },
  { extension: 'tiff', reader: 'tiff_pipe', isForeign: true, marks: [[0, 'MM\0*']] },
]

/** Photos of iPhones, which neither ffmpeg nor most browsers read. */
export const heicKinds = ['heic', 'heix', 'mif1', 'msf1'].map((brand) => ({
  marks: [[4, `ftyp${brand}`]] satisfies Kind['marks'],
}))

export const videoKinds: Kind[] = [
  { extension: 'webm', reader: 'matroska', marks: [[0, '\x1a\x45\xdf\xa3']] },
  { extension: 'mp4', reader: 'mov', marks: [[4, 'ftyp']] },
]

export const soundKinds: Kind[] = [
  ...videoKinds,
  { extension: 'mp3', reader: 'mp3', marks: [[0, 'ID3']] },
  { extension: 'mp3', reader: 'mp3', marks: [[0, '\xff\xfb']] },
  { extension: 'mp3', reader: 'mp3', marks: [[0, '\xff\xf3']] },
  { extension: 'aac', reader: 'aac', marks: [[0, '\xff\xf1']] },
  { extension: 'ogg', reader: 'ogg', marks: [[0, 'OggS']] },
  {
    extension: 'wav',
    reader: 'wav',
    marks: [
      [0, 'RIFF'],
      [8, 'WAVE'],
    ],
  },
]

/** Tells by its content what a file is; its name and declared type are only claims. */
export async function kindOf<Some extends Pick<Kind, 'marks'>>(path: string, kinds: Some[]) {
  const file = await open(path)
  const { buffer, bytesRead } = await file.read(Buffer.alloc(40), 0, 40, 0).finally(() => file.close())
  const head = buffer.toString('latin1', 0, bytesRead)
  return kinds.find(({ marks }) => marks.every(([offset, text]) => head.startsWith(text, offset)))
}
