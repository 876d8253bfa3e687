export interface Kind {
  extension: string
  /** How ffmpeg reads it. Naming the reader keeps playlists out, which could point it at other files. */
  reader?: string
  /** What the file holds at an offset. */
  marks: [offset: number, text: string][]
}

export const pictureKinds: Kind[] = [
  { extension: 'jpg', marks: [[0, '\xff\xd8\xff']] },
  { extension: 'png', marks: [[0, '\x89PNG\r\n\x1a\n']] },
  { extension: 'gif', marks: [[0, 'GIF8']] },
  {
    extension: 'webp',
    marks: [
      [0, 'RIFF'],
      [8, 'WEBP'],
    ],
  },
]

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
export async function kindOf(file: Blob, kinds: Kind[]) {
  const head = Buffer.from(await file.slice(0, 16).arrayBuffer()).toString('latin1')
  return kinds.find(({ marks }) => marks.every(([offset, text]) => head.startsWith(text, offset)))
}
