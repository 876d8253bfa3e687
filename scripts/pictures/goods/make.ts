/**
 * Draws three pictures of each product that the stand-in shops sell: `npm run goods` in scripts/pictures, followed by
 * the keys of products when not all are wanted. `table.ts` says what is drawn how.
 */
import { categories } from '../../../server/shop/products'
import { lettered } from '../lettering'
import { dice, openStudio } from '../studio'
import { type Cutout, cutOut } from './cutouts'
import type { Tone } from './sets'
import type { Good } from './shots'
import { drawings, kinds } from './table'

const brands = ['小满日记', '木子良品', '禾田里', '山月集', '一颗糖', '云朵屋', '南风铺子', '拾光社']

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

/** Shops write on some of their pictures. */
const tags = [
  (words: string) =>
    `<path fill="#f5364b" d="M0 0h${words.length * 38 + 44}l-26 66H0z"/><text x="16" y="46" font-size="36" font-weight="900" fill="#fff">${words}</text>`,
  (words: string) =>
    `<g transform="rotate(-8 516 84)"><circle cx="516" cy="84" r="66" fill="#ff4a3d"/><circle cx="516" cy="84" r="58" fill="none" stroke="#ffe3a3" stroke-width="3"/>${(words.length >
    3
      ? [words.slice(0, Math.ceil(words.length / 2)), words.slice(Math.ceil(words.length / 2))]
      : [words]
    )
      .map(
        (line, at, { length }) =>
          `<text x="516" y="${84 + 12 + (at - (length - 1) / 2) * 38}" text-anchor="middle" font-size="${line.length > 2 ? 30 : 36}" font-weight="900" fill="#fff">${line}</text>`,
      )
      .join('')}</g>`,
]

const seedOf = (key: string) =>
  [...key].reduce((sum, character) => (sum * 31 + character.charCodeAt(0)) % 99991, 7)

async function drawProduct(studio: Awaited<ReturnType<typeof openStudio>>, key: string, name: string) {
  const drawing = drawings[key]
  if (!drawing) throw new Error(`table.ts does not say how ${key} is drawn`)
  const { colourful, shots, tags: words } = kinds[drawing.kind]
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
    label: { brand: pick(brands), name, picture: thing, hue: pick([4, 28, 150, 200, 222, 268, 338]) },
  }
  const tag = between(0, 1) < 0.4 ? pick(tags)(pick(words)) : ''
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
const waiting = categories
  .flatMap(({ subcategories }) => subcategories.flatMap(({ products }) => products))
  .filter(({ key }) => !asked.length || asked.includes(key))

await Promise.all(
  Array.from({ length: 4 }, async () => {
    const studio = await openStudio()
    for (let next = waiting.shift(); next; next = waiting.shift())
      await drawProduct(studio, next.key, next.name)
    await studio.close()
  }),
)
