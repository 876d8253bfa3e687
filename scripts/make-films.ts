/**
 * Makes the short videos of the sample world, each with a cover: `npx tsx scripts/make-films.ts`, or only those that
 * are named behind it. The camera glides over the pictures, which fade into one another, while a tune plays.
 */
import { join, resolve } from 'node:path'
import { ffmpeg } from './ffmpeg'
import { filmed } from '../server/shop/goods'
import { rowsOf } from '../server/textTable'

const assets = resolve(import.meta.dirname, '../server/assets')
const FPS = 25
const FADE = 0.8

/**
 * Scenes are "picture:from>to", both ends given as zoom,x,y. At x 0 the camera looks at the left edge, at 1 at the
 * right one. `seconds` is the length of a scene.
 */
const films = rowsOf('name shape tune seconds scenes')`
  sunset-sail     | upright | seaside  | 8   | sunset-sail:1.45,0,0.3>1.15,0.6,0.5
  mountain-lake   | upright | stroll   | 8   | mountain-lake:1.3,0.2,0>1.3,0.8,1
  night-sky       | upright | campfire | 4   | camp:1.05,0.5,1>1.4,0.4,1 northern-lights:1.4,0.5,0.4>1.1,0.5,0 moon-over-the-sea:1.3,0.9,0.2>1.1,0.7,0.4
  aurora          | upright | rain     | 9   | northern-lights:1.6,0.2,0.9>1.2,0.7,0
  moonrise        | upright | seaside  | 9   | moon-over-the-sea:1.5,0.3,1>1.35,1,0.2
  four-seasons    | upright | morning  | 3.2 | mountain-lake:1.05,0.5,0.5>1.2,0.4,0.4 evening-lake:1.2,0.6,0.5>1.05,0.5,0.5 autumn-lake:1.05,0.5,0.5>1.2,0.6,0.5 winter-lake:1.2,0.4,0.4>1.05,0.5,0.5
  night-market    | square  | stroll   | 2.4 | ramen-night:1,0.5,0.5>1.2,0.5,0.6 hot-pot:1.2,0.5,0.6>1,0.5,0.5 sushi:1,0.5,0.5>1.2,0.6,0.7 friday-night:1.2,0.4,0.5>1,0.5,0.5
  cat-and-dog     | square  | morning  | 4.5 | my-cat:1,0.5,0.5>1.5,0.3,0.6 good-dog:1.5,0.3,0.5>1,0.5,0.5
  going-west      | wide    | campfire | 4   | dunes:1.3,0,0.5>1.3,1,0.5 snow-peaks:1.3,1,0.3>1.3,0,0.6
  city-lights     | upright | rain     | 5   | city-evening:1.1,0.3,0.5>1.3,0.6,0.5 city-night:1.3,0.6,0.5>1.1,0.5,0.4
  afternoon-tea   | square  | stroll   | 2.6 | bubble-tea:1,0.5,0.5>1.25,0.4,0.6 summer-fruit:1.25,0.6,0.6>1,0.5,0.5 birthday:1,0.5,0.5>1.25,0.5,0.4
  palm-beach      | wide    | seaside  | 5   | blue-sea:1.4,0,0.6>1.2,1,0.2 rose-sea:1.2,0.8,0.5>1.4,0.2,0.6
  air-balloons    | upright | morning  | 8   | air-balloons:1.5,0.2,1>1.15,0.4,0
  sunset-together | upright | seaside  | 9   | sunset-together:1,0.5,0.5>1.5,0.5,0.9
`

/** Goods that are seen from all sides. */
const goods = filmed.map((name) => ({
  name: `goods-${name}`,
  shape: 'square',
  tune: 'stroll',
  seconds: '2.6',
  scenes: `../goods/${name}.webp:1,0.5,0.5>1.3,0.5,0.6 ../goods/${name}-2.webp:1.3,0.4,0.5>1,0.5,0.5 ../goods/${name}-3.webp:1,0.5,0.5>1.2,0.6,0.5`,
}))

const shapes: Record<string, { width: number; height: number }> = {
  upright: { width: 540, height: 960 },
  wide: { width: 720, height: 404 },
  square: { width: 640, height: 640 },
}

/** One scene, seen by a camera that speeds up and slows down gently. */
function shoot(scene: string, i: number, seconds: number, { width, height }: (typeof shapes)[string]) {
  const ends = scene.split(':')[1]!.split('>')
  const [from = [], to = []] = ends.map((end) => end.split(',').map(Number))
  const frames = Math.round((seconds + FADE) * FPS)
  const [zoom, x, y] = from.map((start, j) => `(${start}+${to[j]! - start}*(1-cos(PI*on/${frames}))/2)`)
  const crop = `crop='min(iw,ih*${width}/${height})':'min(ih,iw*${height}/${width})'`
  const glide = `zoompan=z='${zoom}':x='(iw-iw/zoom)*${x}':y='(ih-ih/zoom)*${y}'`
  const fade = i ? `,format=yuva420p,fade=in:d=${FADE}:alpha=1` : ''
  // The camera moves by whole pixels, so that a larger picture makes it move more smoothly.
  const size = `scale=${width * 4}:-1:flags=lanczos`
  return `[${i + 1}]${crop},${size},${glide}:d=${frames}:s=${width}x${height}:fps=${FPS}${fade},setpts=PTS+${i * seconds}/TB[scene${i}]`
}

const wanted = process.argv.slice(2)
for (const { name, shape, tune, seconds, scenes } of [...films, ...goods]) {
  if (wanted.length && !wanted.includes(name)) continue
  const shots = scenes.split(' ')
  const length = shots.length * Number(seconds)
  const pictures = shots.flatMap((shot) => {
    const picture = shot.split(':')[0]!
    return ['-i', join(assets, 'pictures', picture.endsWith('.webp') ? picture : `${picture}.jpg`)]
  })
  const { width, height } = shapes[shape!]!
  const film = [
    `color=black:s=${width}x${height}:r=${FPS}:d=${length}[film0]`,
    ...shots.map((shot, i) => shoot(shot, i, Number(seconds), shapes[shape!]!)),
    ...shots.map((_, i) => `[film${i}][scene${i}]overlay=eof_action=pass[film${i + 1}]`),
    `[film${shots.length}]format=yuv420p[film]`,
    `[0]afade=out:st=${length - 1}:d=1[sound]`,
  ].join(';')
  const file = join(assets, 'videos', name)
  ffmpeg(
    ...['-stream_loop', '-1', '-i', join(assets, 'sounds', `${tune}.m4a`), ...pictures],
    ...['-filter_complex', film, '-map', '[film]', '-map', '[sound]', '-t', String(length)],
    ...'-c:v libx264 -profile:v main -crf 29 -preset slow -c:a aac -b:a 56k'.split(' '),
    ...['-movflags', '+faststart', `${file}.mp4`],
  )
  // Goods have pictures of their own.
  if (!name.startsWith('goods-')) ffmpeg('-i', `${file}.mp4`, '-frames:v', '1', '-q:v', '5', `${file}.jpg`)
}
