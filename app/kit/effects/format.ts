import { PbfReader } from 'pbf'

// SVGA 2: a movie in Protocol Buffers, compressed with zlib. The tables below are its messages; a field is its
// number and what it holds.

type Scalar = 'float' | 'int' | 'text' | 'bytes'
/** A message in a list stands for many. */
type Field = readonly [number: number, holds: Scalar | Message | readonly [Message]]
export interface Message {
  readonly [name: string]: Field
}

type Value<Holds> = Holds extends 'float' | 'int'
  ? number
  : Holds extends 'text'
    ? string
    : Holds extends 'bytes'
      ? Uint8Array<ArrayBuffer>
      : Holds extends readonly [infer Many]
        ? Shaped<Many>[]
        : Shaped<Holds> | undefined
type Shaped<M> = { [Name in keyof M]: M[Name] extends Field ? Value<M[Name][1]> : never }

const layout = { x: [1, 'float'], y: [2, 'float'], width: [3, 'float'], height: [4, 'float'] } as const

/** A matrix, as a canvas takes it. */
const transform = {
  a: [1, 'float'],
  b: [2, 'float'],
  c: [3, 'float'],
  d: [4, 'float'],
  tx: [5, 'float'],
  ty: [6, 'float'],
} as const

const color = { r: [1, 'float'], g: [2, 'float'], b: [3, 'float'], a: [4, 'float'] } as const

const styles = {
  fill: [1, color],
  stroke: [2, color],
  strokeWidth: [3, 'float'],
  lineCap: [4, 'int'],
  lineJoin: [5, 'int'],
  miterLimit: [6, 'float'],
  dash: [7, 'float'],
  gap: [8, 'float'],
  dashOffset: [9, 'float'],
} as const

const shape = {
  /** 0 path, 1 rectangle, 2 ellipse, 3 the shapes of the frame before. */
  type: [1, 'int'],
  path: [2, { d: [1, 'text'] }],
  rect: [3, { ...layout, cornerRadius: [5, 'float'] }],
  ellipse: [4, { x: [1, 'float'], y: [2, 'float'], radiusX: [3, 'float'], radiusY: [4, 'float'] }],
  styles: [10, styles],
  transform: [11, transform],
} as const

const frame = {
  alpha: [1, 'float'],
  layout: [2, layout],
  transform: [3, transform],
  clipPath: [4, 'text'],
  shapes: [5, [shape]],
} as const

/** Something that moves: a picture, or shapes. */
const sprite = { imageKey: [1, 'text'], frames: [2, [frame]] } as const

const audio = {
  audioKey: [1, 'text'],
  startFrame: [2, 'int'],
  endFrame: [3, 'int'],
  /** Milliseconds into the sound. */
  startTime: [4, 'int'],
  totalTime: [5, 'int'],
} as const

export const movie = {
  version: [1, 'text'],
  params: [2, { width: [1, 'float'], height: [2, 'float'], fps: [3, 'int'], frames: [4, 'int'] }],
  /** Pictures and sounds. */
  images: [3, [{ key: [1, 'text'], value: [2, 'bytes'] }]],
  sprites: [4, [sprite]],
  audios: [5, [audio]],
} as const

type Params = NonNullable<Shaped<typeof movie>['params']>
export type Movie = Shaped<typeof movie> & { params: Params }
export type Frame = Shaped<typeof frame>
export type Shape = Shaped<typeof shape>
export type Matrix = Shaped<typeof transform>
export type Color = Shaped<typeof color>

const empty = { float: 0, int: 0, text: '', bytes: new Uint8Array() }
const readers = {
  float: (pbf: PbfReader) => pbf.readFloat(),
  int: (pbf: PbfReader) => pbf.readVarint(true),
  text: (pbf: PbfReader) => pbf.readString(),
  bytes: (pbf: PbfReader) => pbf.readBytes(),
}
const isList = (holds: Field[1]): holds is readonly [Message] => Array.isArray(holds)

/** What a file leaves out has its empty value. */
function emptyRecord(message: Message) {
  const record: Record<string, unknown> = {}
  for (const [name, [, holds]] of Object.entries(message))
    record[name] = typeof holds === 'string' ? empty[holds] : isList(holds) ? [] : undefined
  return record
}

const fieldsOf = (message: Message) => (number: number, record: Record<string, unknown>, pbf: PbfReader) => {
  for (const name in message) {
    const [own, holds] = message[name]!
    if (own !== number) continue
    const inner = (held: Message) => pbf.readMessage(fieldsOf(held), emptyRecord(held))
    if (typeof holds === 'string') record[name] = readers[holds](pbf)
    else if (isList(holds)) (record[name] as unknown[]).push(inner(holds[0]))
    else record[name] = inner(holds)
  }
}

/** Reads an animation file. Throws when it is none, or has no frames. */
export async function readMovie(file: Blob) {
  const unpacked = new Response(file.stream().pipeThrough(new DecompressionStream('deflate')))
  const pbf = new PbfReader(await unpacked.arrayBuffer())
  const read = pbf.readFields(fieldsOf(movie), emptyRecord(movie)) as Shaped<typeof movie>
  const { params } = read
  if (!params || params.fps <= 0 || params.frames <= 0) throw new Error('An animation without frames')
  return { ...read, params }
}
