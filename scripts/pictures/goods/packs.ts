/*
 * Draws packs printed with a product's name and a word of praise, and describes two containers
 * that hold heaps of things. The three packs turn a label into a shape whose longer side is 100,
 * the same measure as a cutout, so either can be placed by the same code. Their colours derive
 * from the label's hue, and a shared counter keeps their gradients apart. The containers are plain
 * data in the larger coordinates of a whole picture, split into a back and a front so that things
 * can go in between.
 */
import type { Shape } from './cutouts'
import { shading } from './drawings'

/**
 * make.ts builds one label per product and passes it to all three of its pictures, so praise and
 * hue agree among them.
 */
export interface Label {
  /** A word of praise in small letters. */
  praise: string
  /**
   * Its length sets the size of the letters on the pouch and the box; the tin shows just the last
   * two characters.
   */
  name: string
  /**
   * The longer side has to be 100, as the packs scale it on that basis. The tin doesn't show it.
   */
  picture: Shape
  /**
   * Degrees for hsl(). Each pack sets saturation and lightness itself, so one number colours the
   * whole pack.
   */
  hue: number
}

/**
 * Ids count for the whole document, so two packs with the same one would both show the first one's
 * colours. All kinds of packs share the count: a box after the first pouch gets box2, with box2f
 * and box2s for its faces.
 */
let drawn = 0

/**
 * x is the middle of the words and y their baseline. No font is named, so it is inherited from the
 * markup around the pack.
 */
const text = (words: string, x: number, y: number, size: number, fill: string, weight = 900) =>
  `<text x="${x}" y="${y}" font-size="${size}" fill="${fill}" font-weight="${weight}" text-anchor="middle">${words}</text>`

/**
 * Sets a shape with its middle at x and its lower edge at foot; size is the length that 100 units
 * get. A shape of 100 by 50 put at 38, 85 with size 38 moves to 19, 66 and shrinks to 38 by 19, so
 * it ends at 85. The translation comes before the scale and thus counts in the pack's own units.
 */
const put = ({ markup, width, height }: Shape, x: number, foot: number, size: number) =>
  `<g transform="translate(${x - (width * size) / 200} ${foot - (height * size) / 100}) scale(${size / 100})">${markup}</g>`

/** A bag that stands by itself. */
export function pouch({ praise, name, picture, hue }: Label): Shape {
  // A long name gets smaller letters so that it stays about 50 wide on the light panel of 54: four
  // characters keep the full 11.5, eight get 6.25.
  const id = `pouch${++drawn}`
  return {
    width: 76,
    height: 100,
    markup: `<defs>${shading(id, [`hsl(${hue} 62% 42%)`, `hsl(${hue} 74% 66%)`, `hsl(${hue} 70% 56%)`, `hsl(${hue} 70% 60%)`, `hsl(${hue} 62% 38%)`])}</defs>
    <path fill="url(#${id})" d="M3 2h70q-2 12-1 24 4 34 3 66 0 7-6 7-31 3-62 0-6 0-6-7-1-32 3-66 1-12-1-24z"/>
    <path fill="#fff" opacity=".22" d="M3 2h70l-1 8H4z"/><path stroke="#000" opacity=".14" stroke-width=".7" d="M4 10h68M4 13h68"/>
    <path fill="#fffaf0" d="M11 42a27 27 0 0 1 54 0v44q0 4-4 4H15q-4 0-4-4z"/>
    ${text(praise, 38, 28, 6.5, `hsl(${hue} 60% 40%)`, 700)}${text(name, 38, 42, Math.min(11.5, 50 / name.length), `hsl(${hue} 65% 26%)`)}
    ${put(picture, 38, 85, 38)}
    <path fill="#fff" opacity=".25" d="M8 16q3 30 0 76l5 1q3-46 0-77z"/><path fill="#000" opacity=".1" d="M68 16q-3 36 0 78l4-1q1-44-2-77z"/>`,
  }
}

/** A box of card, a little from the side. */
export function box({ praise, name, picture, hue }: Label): Shape {
  // The front takes the left 82 units and the darker side the rest, each with its own gradient,
  // "f" and "s". The name stands in white on the coloured band that begins at 68, below the
  // picture's foot at 65. Its letters shrink from six characters on, where 60 / 6 gives 10 instead
  // of 11.
  const id = `box${++drawn}`
  return {
    width: 100,
    height: 96,
    markup: `<defs>${shading(`${id}f`, [`hsl(${hue} 60% 60%)`, `hsl(${hue} 62% 52%)`])}${shading(`${id}s`, [`hsl(${hue} 58% 40%)`, `hsl(${hue} 58% 33%)`])}</defs>
    <path fill="hsl(${hue} 66% 74%)" d="M0 14L16 1h84L82 14z"/><path fill="url(#${id}s)" d="M82 14L100 1v80L82 96z"/><path fill="url(#${id}f)" d="M0 14h82v82H0z"/>
    <rect x="6" y="20" width="70" height="70" rx="3" fill="#fff" opacity=".93"/><path fill="hsl(${hue} 62% 52%)" d="M6 68h70v19q0 3-3 3H9q-3 0-3-3z"/>
    ${put(picture, 41, 65, 41)}${text(name, 41, 82, Math.min(11, 60 / name.length), '#fff')}${text(praise, 20, 28, 5, `hsl(${hue} 60% 40%)`)}`,
  }
}

/** A round tin with a lid, for tea and the like. */
export function tin({ praise, name, hue }: Label): Shape {
  // The name runs downwards, one character per line, with baselines at 58 and 73; a third would
  // collide with the praise at 82, so only two are taken. The gradient ending in "g" colours the
  // metal of lid and lower rim.
  const id = `tin${++drawn}`
  return {
    width: 66,
    height: 100,
    markup: `<defs>${shading(id, [`hsl(${hue} 46% 20%)`, `hsl(${hue} 42% 44%)`, `hsl(${hue} 46% 32%)`, `hsl(${hue} 50% 15%)`])}${shading(`${id}g`, ['#9a7434', '#ffe7a8', '#d8ae5c', '#8a6428'])}</defs>
    <path fill="url(#${id})" d="M2 26v66q31 13 62 0V26z"/><path fill="url(#${id}g)" d="M2 88v4q31 13 62 0v-4q-31 13-62 0zM1 9v17q32 12 64 0V9z"/><ellipse cx="33" cy="9" rx="32" ry="8.5" fill="#f3d58e"/><ellipse cx="33" cy="9" rx="25" ry="6" fill="none" stroke="#b98f45"/>
    <rect x="20" y="40" width="26" height="46" fill="#fff8e6"/><rect x="22" y="42" width="22" height="42" fill="none" stroke="#b98f45" stroke-width=".7"/>
    ${[...name.slice(-2)].map((character, at) => text(character, 33, 58 + at * 15, 14, `hsl(${hue} 50% 20%)`)).join('')}${text(praise, 33, 82, 4, '#b98f45', 700)}`,
  }
}

/** What holds a heap of things: they lie between its back and its front, in layers from the uppermost one down. */
export interface Container {
  /**
   * Also defines the gradient that the front uses, so the front can't be drawn without it.
   */
  back: string
  /**
   * Has to come after the things, to hide the lower part of the heap.
   */
  front: string
  /** How wide it stands on the table. */
  foot: number
  /**
   * Both containers list y and width in rising order, which makes the heap narrower towards its
   * top.
   */
  layers: { y: number; count: number; width: number }[]
}

/**
 * Centred on x 300, the middle of a picture 600 wide. The front boards span 44 to 556 and the rail
 * at the back 62 to 538; that difference makes the crate look deep.
 */
export const crate: Container = {
  foot: 524,
  layers: [
    { y: 250, count: 3, width: 330 },
    { y: 330, count: 4, width: 424 },
    { y: 424, count: 4, width: 446 },
  ],
  back: `<defs>${shading('plank', ['#e8bd86', '#d19c61'], true)}</defs><path fill="#8a5a31" d="M66 372h468l-12 96H78z"/><path fill="url(#plank)" d="M62 358h476v22H62z"/>`,
  front: `<g fill="url(#plank)"><path d="M44 424h512l-3 36H47zM48 466h504l-3 36H51zM52 508h496l-3 32H55z"/></g><g fill="#b27c45"><path d="M60 418h30l4 126H66zM510 418h30l-6 126h-28z"/></g>
    <g fill="#6d4420"><circle cx="76" cy="442" r="4"/><circle cx="78" cy="484" r="4"/><circle cx="80" cy="524" r="4"/><circle cx="524" cy="442" r="4"/><circle cx="522" cy="484" r="4"/><circle cx="520" cy="524" r="4"/></g>`,
}

/**
 * The ellipse at the back spans 74 to 526 at y 404, and the front's rim starts and ends at those
 * same points. Change both together, or a gap opens between the inside and the wall.
 */
export const bowl: Container = {
  foot: 300,
  layers: [
    { y: 212, count: 2, width: 170 },
    { y: 300, count: 3, width: 310 },
    { y: 398, count: 4, width: 380 },
  ],
  back: `<defs>${shading('porcelain', ['#cfd6e4', '#fff', '#f1f4fa', '#b3bccf'])}</defs><ellipse cx="300" cy="404" rx="226" ry="44" fill="#b9c2d3"/>`,
  front: `<path fill="url(#porcelain)" d="M74 404q226 84 452 0c-6 74-60 122-126 134H200C134 526 80 478 74 404z"/><path fill="none" stroke="#4f78c9" stroke-width="7" opacity=".8" d="M84 436q216 78 432 0"/><path fill="none" stroke="#fff" stroke-width="5" d="M74 404q226 84 452 0"/>`,
}
