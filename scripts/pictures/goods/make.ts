/**
 * Draws three pictures of each product that the stand-in shops sell, and the banners of their homes: `npm run goods` in
 * scripts/pictures, followed by the keys of products, or "banners", when not all are wanted. `table.ts` says what is
 * drawn how.
 */
import { categories } from '../../../server/shop/products'
import { lettered } from '../lettering'
import { dice, openStudio } from '../studio'
import { bannerPictures } from './banners'
import { type Cutout, cutOut } from './cutouts'
import type { Tone } from './sets'
import type { Good } from './shots'
import { drawings, kinds } from './table'
import { flag, seal } from './tags'

/** Packs name no brand: goods of several brands show the same pictures. */
const praises = ['臻选', '优选', '匠心', '良品']

/** Soft, bright and strong colours for walls. */
const tones: Tone[] = [
  [18, 78, 84],
  [46, 88, 76],
  [152, 38, 78],
  [204, 66, 80],
  [256, 56, 84],
  [345, 72, 86],
  [34, 34, 84],
  [220, 22, 88],
  [174, 42, 60],
  [222, 62, 66],
  [10, 74, 70],
  [40, 90, 62],
  [128, 26, 68],
  [284, 40, 70],
]

/** Grounds before which a thing stands out. */
function tonesFor({ hue, vividness, brightness }: Cutout) {
  const contrast = ([toneHue, , lightness]: Tone) => {
    const apart = Math.abs(((toneHue - hue + 540) % 360) - 180)
    return apart * Math.min(1, vividness * 1.6) + Math.abs(lightness - brightness * 70) * 1.5
  }
  return [...tones].sort((one, other) => contrast(other) - contrast(one)).slice(0, 8)
}

/** Grey things don't change with the hue: they get a dark and a warm version. */
const tintsFor = ({ vividness }: Cutout) =>
  vividness > 0.22
    ? ['', 'hue-rotate(135deg)', 'hue-rotate(235deg)']
    : ['', 'brightness(.5) contrast(1.2)', 'sepia(1) saturate(2.6) hue-rotate(-48deg) brightness(1.02)']

const seedOf = (key: string) =>
  [...key].reduce((sum, character) => (sum * 31 + character.charCodeAt(0)) % 99991, 7)

async function drawProduct(studio: Awaited<ReturnType<typeof openStudio>>, key: string, name: string) {
  const drawing = drawings[key]
  if (!drawing) throw new Error(`table.ts does not say how ${key} is drawn`)
  const { colourful, shots, tags } = kinds[drawing.kind]
  const { between, pick } = dice(seedOf(key))
  const thing = await cutOut(drawing.thing, drawing.turn)
  const grounds = tonesFor(thing)
  const first = Math.floor(between(0, shots.length))
  const firstGround = Math.floor(between(0, grounds.length))
  const good: Omit<Good, 'tone'> = {
    thing,
    beside: await Promise.all((drawing.beside ?? []).map((extra) => cutOut(extra))),
    hanger: await cutOut('hanger'),
    tints: colourful ? tintsFor(thing) : [''],
    label: { praise: pick(praises), name, picture: thing, hue: pick([4, 28, 150, 200, 222, 268, 338]) },
  }
  // What lies beside the goods is often where a seal would be.
  const write = drawing.beside?.length ? flag : pick([flag, seal])
  const tag = between(0, 1) < 0.4 ? write(pick(tags)) : ''
  for (const number of [1, 2, 3]) {
    const stage = shots[(first + number - 1) % shots.length]!({
      ...good,
      tone: grounds[(firstGround + (number - 1) * 3) % grounds.length]!,
    })
    if (number === 1 && !stage.titled) stage.add(tag)
    await studio.draw({
      file: `server/assets/goods/${key}${number > 1 ? `-${number}` : ''}.webp`,
      markup: lettered(stage.markup()),
      width: 600,
      height: 600,
      quality: 74,
    })
  }
  console.log(key)
}

const asked = process.argv.slice(2)
const isWanted = (name: string) => !asked.length || asked.includes(name)
const waiting = categories
  .flatMap(({ subcategories }) => subcategories.flatMap(({ products }) => products))
  .filter(({ key }) => isWanted(key))

if (isWanted('banners')) {
  const studio = await openStudio({ withWebGl: false })
  for (const picture of await bannerPictures()) await studio.draw(picture)
  await studio.close()
}
// Each picture takes a second, so several are drawn side by side.
await Promise.all(
  Array.from({ length: 4 }, async () => {
    const studio = await openStudio({ withWebGl: false })
    for (let next = waiting.shift(); next; next = waiting.shift())
      await drawProduct(studio, next.key, next.name)
    await studio.close()
  }),
)
