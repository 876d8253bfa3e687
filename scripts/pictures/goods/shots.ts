import type { Cutout } from './cutouts'
import { box, type Container, type Label, pouch, tin } from './packs'
import { outside, sets, shade, type Tone } from './sets'
import { fit, openStage } from './stage'

export interface Good {
  thing: Cutout
  /** Smaller things that go with it, two at most. */
  beside: Cutout[]
  hanger: Cutout
  tone: Tone
  /** The colours that it is sold in, as CSS filters; the first is its own. */
  tints: string[]
  label: Label
}

type Stage = ReturnType<typeof openStage>
export type Shot = (good: Good) => Stage
type SetName = keyof typeof sets

/** Low things leave room for their name above them. */
function headline(stage: Stage, { label: { name }, tone }: Good, top: number) {
  if (top < 215) return
  stage.titled = true
  const size = Math.min(84, 500 / name.length)
  const deep = shade(tone, -48)
  const look =
    stage.dark || tone[2] < 74
      ? `fill="#fff" style="filter:drop-shadow(0 2px 8px ${deep})"`
      : `fill="${deep}" opacity=".92"`
  stage.add(
    `<text x="300" y="${top / 2 + size * 0.36}" font-size="${size}" text-anchor="middle" ${look}>${name}</text>`,
  )
}

/** By itself, as large as the picture allows, with what belongs to it at its feet. */
export const alone =
  (set: SetName): Shot =>
  (good) => {
    const { thing, beside, tone } = good
    const stage = openStage(sets[set](tone))
    const [wide, high] = set === 'platform' ? [450, 410] : [510, 440]
    const size = fit(thing, wide, high)
    headline(stage, good, stage.floor - 8 - (thing.height * size) / 100)
    const x = beside.length && thing.width < 85 ? 270 : 300
    stage.stand(thing, { x, size, foot: stage.floor - 8 })
    beside.forEach((extra, at) =>
      stage.stand(extra, {
        x: at ? 112 : 486,
        size: fit(extra, 150, 150),
        foot: stage.floor + (set === 'platform' ? 8 : 24),
      }),
    )
    return stage
  }

/** Two of a kind: a pair of shoes, say. */
export const pair =
  (set: SetName): Shot =>
  (good) => {
    const { thing, tone } = good
    const stage = openStage(sets[set](tone))
    const size = fit(thing, 440, 370)
    headline(stage, good, stage.floor - 56 - (thing.height * size * 0.94) / 100)
    stage.stand(thing, { x: 240, size: size * 0.94, foot: stage.floor - 56 })
    stage.stand(thing, { x: 352, size, foot: stage.floor + 16 })
    return stage
  }

/** Three colours to choose from. */
export const colours =
  (set: SetName): Shot =>
  (good) => {
    const { thing, tone, tints } = good
    const stage = openStage(sets[set](tone))
    // Low things stand one behind the other, since three of them side by side would be small.
    const low = thing.height < 62
    const size = low ? fit(thing, 370, 230) : fit(thing, 310, 350)
    const [aside, behind] = low ? [112, 116] : [142, 36]
    headline(stage, good, stage.floor - behind - (thing.height * size * 0.88) / 100)
    stage.stand(thing, { x: 300 - aside, size: size * 0.88, tint: tints[1], foot: stage.floor - behind })
    stage.stand(thing, { x: 300 + aside, size: size * 0.88, tint: tints[2], foot: stage.floor - behind })
    stage.stand(thing, { x: 300, size: size * 1.06, tint: tints[0], foot: stage.floor + 18 })
    return stage
  }

/** On a hanger before the wall. */
export const hung =
  (set: SetName): Shot =>
  ({ thing, hanger, tone, tints }) => {
    const stage = openStage(sets[set](tone))
    const size = fit(thing, 440, 430)
    const top = 118
    stage.lay(hanger, { x: 300, y: top - 14, size: Math.min(250, (thing.width * size) / 130) })
    stage.lay(thing, { x: 300, y: top + (thing.height * size) / 200, size, tint: tints[0] })
    return stage
  }

/** Several colours on a rail. */
export const rail: Shot = ({ thing, hanger, tone, tints }) => {
  const stage = openStage(sets.window(tone))
  stage.add(
    `<g filter="url(#drop)"><path stroke="#a77848" stroke-width="13" stroke-linecap="round" d="M24 84h552"/><path stroke="#fff" opacity=".35" stroke-width="3" d="M24 81h552"/></g>`,
  )
  const size = fit(thing, 270, 390)
  for (const [at, x] of [
    [1, 142],
    [2, 458],
    [0, 300],
  ] as const) {
    stage.lay(hanger, { x, y: 118, size: Math.min(170, (thing.width * size) / 130) })
    stage.lay(thing, { x, y: 146 + (thing.height * size) / 200, size, tint: tints[at] })
  }
  return stage
}

/** Lying on a table, seen from above. */
export const laid =
  (set: 'sheets' | 'linen', turn = -10): Shot =>
  ({ thing, beside, tone }) => {
    const stage = openStage(sets[set](tone))
    const corners = [
      [492, 112, 18],
      [100, 494, -16],
    ] as const
    beside.forEach((extra, at) => {
      const [x, y, slant] = corners[at]!
      stage.lay(extra, { x, y, size: fit(extra, 176, 176), turn: slant })
    })
    stage.lay(thing, { x: 300, y: 304, size: fit(thing, 440, 440), turn })
    return stage
  }

/** Three colours, one beside the other, seen from above. */
export const fan =
  (set: 'sheets' | 'linen'): Shot =>
  ({ thing, tone, tints }) => {
    const stage = openStage(sets[set](tone))
    const size = fit(thing, 300, 300)
    stage.lay(thing, { x: 158, y: 210, size, turn: -14, tint: tints[1] })
    stage.lay(thing, { x: 446, y: 228, size, turn: 12, tint: tints[2] })
    stage.lay(thing, { x: 300, y: 386, size: size * 1.12, turn: -3, tint: tints[0] })
    return stage
  }

/** In even rows over the whole picture, and beyond its edges. */
export const rows =
  (set: 'sheets' | 'linen'): Shot =>
  ({ thing, tone, tints }) => {
    const stage = openStage(sets[set](tone))
    const step = 230
    for (let row = 0; row <= 3; row++)
      for (let column = -1; column <= 3; column++)
        stage.lay(thing, {
          x: (column + (row % 2 ? 0.8 : 0.3)) * step,
          y: (row + 0.3) * step,
          size: fit(thing, step * 0.94, step * 0.94),
          turn: ((row * 2 + column) % 3) * 14 - 14,
          tint: tints[(row + column + 3) % tints.length],
        })
    return stage
  }

/** Side by side on a table, the first one in front. */
export const group =
  (set: SetName): Shot =>
  ({ thing, beside, tone }) => {
    const stage = openStage(sets[set](tone))
    const size = fit(thing, 262, 330)
    const wide = (thing.width * size) / 100
    stage.stand(thing, { x: 300 - wide * 0.6, size: size * 0.9, foot: stage.floor - 52 })
    stage.stand(thing, { x: 300 + wide * 0.6, size: size * 0.9, foot: stage.floor - 52 })
    const extra = beside[0]
    if (extra) stage.stand(extra, { x: 524, size: fit(extra, 130, 130), foot: stage.floor + 26 })
    stage.stand(thing, { x: 290, size: size * 1.18, foot: stage.floor + 16 })
    return stage
  }

/** A heap of them in a crate or a bowl. */
export const heap =
  ({ back, front, foot, layers }: Container, set: SetName): Shot =>
  ({ thing, beside, tone }) => {
    const stage = openStage(sets[set](tone))
    stage.add(
      `<ellipse cx="300" cy="546" rx="${foot / 2}" ry="20" fill="#120a20" opacity=".5" filter="url(#contact)"/>${back}`,
    )
    for (const { y, count, width } of layers)
      for (let at = 0; at < count; at++)
        stage.lay(thing, {
          x: 300 + width * ((at + 0.5) / count - 0.5),
          y: y + ((at * 37) % 3) * 7,
          size: fit(thing, 158, 158),
          turn: ((at * 53 + y) % 50) - 25,
          // Less light falls on those at the back, and neighbours stand out from one another.
          tint: `brightness(${0.8 + (0.2 * y) / layers.at(-1)!.y - (at % 2) * 0.08})`,
        })
    stage.add(front)
    const extra = beside[0]
    if (extra) stage.stand(extra, { x: 520, size: fit(extra, 130, 130), foot: 580 })
    return stage
  }

const packs = { pouch, box, tin }

/** Beside the pack that it comes in. */
export const packed =
  (pack: keyof typeof packs, set: SetName): Shot =>
  ({ thing, tone, label }) => {
    const stage = openStage(sets[set](tone))
    const wrapped = packs[pack](label)
    const [x, size] = pack === 'box' ? [214, 380] : [206, 430]
    stage.stand(wrapped, { x, size, foot: stage.floor - 26 })
    stage.stand(thing, { x: 456, size: fit(thing, 230, 270), foot: stage.floor + 20 })
    return stage
  }

/** Two packs, and what is in them in front. */
export const stock =
  (pack: keyof typeof packs, set: SetName): Shot =>
  ({ thing, tone, label }) => {
    const stage = openStage(sets[set](tone))
    const wrapped = packs[pack](label)
    const other = packs[pack]({ ...label, hue: (label.hue + 150) % 360 })
    const size = pack === 'box' ? 290 : 370
    stage.stand(other, { x: 424, size, foot: stage.floor - 50 })
    stage.stand(wrapped, { x: 190, size: size * 1.05, foot: stage.floor - 36 })
    for (const [x, foot] of [
      [206, 10],
      [404, 4],
      [306, 30],
    ] as const)
      stage.stand(thing, { x, size: fit(thing, 150, 140), foot: stage.floor + foot })
    return stage
  }

/** Out in the open. */
export const abroad =
  (place: string, ground: [string, string]): Shot =>
  ({ thing }) => {
    const stage = openStage(outside(place, ground))
    stage.stand(thing, { x: 300, size: fit(thing, 480, 420), foot: stage.floor + 10 })
    return stage
  }
