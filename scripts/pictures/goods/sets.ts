/*
 * Builds the backgrounds that goods are drawn onto, as SVG markup for a picture of 600 by 600. An
 * entry of sets takes a tone and returns a Backdrop whose ground holds its own defs and the shapes
 * that use them by id; outside does the same around a photo. The shots pick one of these, and
 * openStage writes the ground right after its own filters and before the goods. All of it ends up
 * in one SVG, so ids here must differ from the stage's cast, contact and drop and from its thing0,
 * thing1 and so on.
 */
import { emoji } from '../emoji'
import { stops } from '../shapes'
import { photo, shading } from './drawings'

/** The colour of a set: hue, saturation and lightness. */
export type Tone = [hue: number, saturation: number, lightness: number]

/**
 * Adds the step to the lightness and holds the sum between 0 and 100, so large steps do no harm:
 * lightness 20 with -32 gives 0%. Near the ends two steps can meet: at lightness 98, the 8 and the
 * 3 of the paper both give 100%. The hue is not wrapped, since CSS reads it as an angle; besideOf
 * turns 344 into 370, which shows as 10.
 */
export const shade = ([hue, saturation, lightness]: Tone, lighter = 0) =>
  `hsl(${hue} ${saturation}% ${Math.max(0, Math.min(100, lightness + lighter))}%)`

/**
 * What a set hands to openStage. floor is a y counted from the top; the sets seen from above give
 * 0, because lay takes a y of its own and does not read it. Without gloss the stage draws no
 * reflection, and without dark a headline takes its colour from the tone: white below a lightness
 * of 74, a deep shade from there on.
 */
export interface Backdrop {
  /**
   * Markup that is painted beneath everything else, so it has to cover the whole square and define
   * each gradient and filter that it names.
   */
  ground: string
  /** How far down things stand on it. */
  floor: number
  /** How much of itself a thing sees in the floor. */
  gloss?: number
  /** Whether letters on it have to be white. */
  dark?: boolean
}

/**
 * The centre and the radius are shares of the shape that is filled, as SVG reads gradients by
 * default. On the full wall of the paper, 0.42, 0.36 and 0.8 put the light at x 252 and y 216 and
 * let it fade over 480. Callers give the lightest colour first, for the centre.
 */
const ball = (id: string, x: number, y: number, r: number, colours: string[]) =>
  `<radialGradient id="${id}" cx="${x}" cy="${y}" r="${r}">${stops(...colours)}</radialGradient>`

/**
 * The filter's region reaches 30% past the shape on each side, hence 160% in all; in a tighter one
 * the soft edge would end in a straight cut. The second argument is a standard deviation, and a
 * blur shows to about three times that, so 5 reaches some 15 units. leafShade names leaf-blur in
 * its markup, so a set that calls it must define a blur with that id.
 */
const blur = (id: string, by: number) =>
  `<filter id="${id}" x="-30%" y="-30%" width="160%" height="160%"><feGaussianBlur stdDeviation="${by}"/></filter>`

/**
 * Has to agree with the 600 by 600 that the stage's markup takes by default. A rect without x and
 * y starts at the upper left corner.
 */
const full = 'width="600" height="600"'

/** Leaves between the sun and the wall. */
const leafShade = (plant: string, x: number, y: number, size: number, turn: number) =>
  `<g filter="url(#leaf-blur)" opacity=".2"><g transform="translate(${x} ${y}) rotate(${turn})" style="filter:brightness(0)">${emoji(plant, size)}</g></g>`

/** A colour that goes with another: yellow turns to orange, since lime would bite. */
const besideOf = ([hue, saturation, lightness]: Tone): Tone => [
  hue > 30 && hue < 120 ? hue - 26 : hue + 26,
  saturation * 0.9,
  lightness,
]

/** Where goods are photographed. */
export const sets = {
  /** Paper that runs from the wall down onto the table. */
  paper: (tone) => ({
    floor: 520,
    gloss: 0.1,
    ground: `<defs>${ball('wall', 0.42, 0.36, 0.8, [shade(tone, 8), shade(tone, 3), shade(tone, -9)])}${shading('bend', ['#0000', shade(tone, -7), shade(tone, 2)], true)}</defs>
      <rect ${full} fill="url(#wall)"/><rect y="390" width="600" height="210" fill="url(#bend)" opacity=".8"/>`,
  }),

  /** A round platform before a wall with a lit disc. */
  platform: (tone) => ({
    floor: 498,
    ground: `<defs>${ball('wall', 0.4, 0.3, 0.9, [shade(tone, 6), shade(tone, -8)])}${shading('side', [shade(tone, -6), shade(tone, 7), shade(tone, -2), shade(tone, -18)])}
      ${shading('disc', [shade(tone, 10), shade(tone, 1)], true)}${shading('top', [shade(tone, 2), shade(tone, 10)], true)}${blur('soft', 12)}</defs>
      <rect ${full} fill="url(#wall)"/><circle cx="300" cy="262" r="222" fill="url(#disc)"/>
      <rect y="500" width="600" height="100" fill="${shade(tone, -4)}"/>
      <ellipse cx="330" cy="572" rx="290" ry="40" fill="${shade(tone, -32)}" opacity=".45" filter="url(#soft)"/>
      <path fill="url(#side)" d="M40 494v58a260 46 0 0 0 520 0v-58z"/><ellipse cx="300" cy="494" rx="260" ry="46" fill="url(#top)"/>`,
  }),

  /** A wall with a niche, and leaves in the light. */
  niche: (tone) => ({
    floor: 526,
    ground: `<defs>${shading('wall', [shade(tone, 1), shade(tone, -7)], true)}${shading('depth', [shade(tone, -20), shade(tone, -8), shade(tone, -5)])}${shading('floor', [shade(tone, -4), shade(tone, 7)], true)}${blur('leaf-blur', 5)}</defs>
      <rect ${full} fill="url(#wall)"/><path fill="url(#depth)" d="M88 470V272a212 212 0 0 1 424 0v198z"/>
      <path fill="${shade(tone, 3)}" d="M118 470V282a196 196 0 0 1 394-10v198z"/>
      <rect y="470" width="600" height="130" fill="url(#floor)"/><rect y="468" width="600" height="3" fill="#fff" opacity=".35"/>
      ${leafShade('herb', 330, -60, 330, 30)}`,
  }),

  /** Morning light through a window. */
  window: (tone) => ({
    floor: 530,
    ground: `<defs>${shading('wall', [shade(tone, -1), shade(tone, -12)])}${shading('floor', [shade(tone, -16), shade(tone, -6)], true)}${blur('soft', 7)}${blur('leaf-blur', 6)}</defs>
      <rect ${full} fill="url(#wall)"/><rect y="452" width="600" height="148" fill="url(#floor)"/>
      <g fill="#fffbea" opacity=".62" filter="url(#soft)"><path d="M60 40l150-46v190l-150 46zM232-12L390-60v190L232 178zM60 256l150-46v190l-150 46zM232 204l158-48v190L232 394z"/><path d="M120 470l240-8 130 150H190z" opacity=".5"/></g>
      ${leafShade('potted-plant', 350, 40, 300, 14)}<rect y="450" width="600" height="4" fill="#fff" opacity=".3"/>`,
  }),

  /** A wooden table before a bright, blurred room. */
  wood: (tone) => ({
    floor: 536,
    gloss: 0.08,
    ground: `<defs>${ball('wall', 0.3, 0.2, 0.9, ['#fff', shade(tone, 5), shade(tone, -12)])}${shading('board', ['#b9814f', '#e0b384', '#c8945f'], true)}${blur('soft', 16)}
      <filter id="grain"><feTurbulence type="fractalNoise" baseFrequency=".005 .09" numOctaves="2" seed="4"/><feColorMatrix values="0 0 0 0 .35  0 0 0 0 .18  0 0 0 0 .06  .9 0 0 0 -.34"/></filter></defs>
      <rect ${full} fill="url(#wall)"/><g filter="url(#soft)"><rect x="34" y="40" width="170" height="260" fill="#fff" opacity=".8"/><path stroke="${shade(tone, -8)}" stroke-width="12" d="M119 40v260M34 170h170"/>
      <circle cx="500" cy="300" r="80" fill="hsl(110 30% 52%)" opacity=".6"/><circle cx="430" cy="350" r="60" fill="hsl(96 34% 60%)" opacity=".6"/><rect x="440" y="360" width="90" height="100" fill="#fff" opacity=".8"/></g>
      <rect y="428" width="600" height="172" fill="url(#board)"/><rect y="428" width="600" height="172" filter="url(#grain)" opacity=".6"/><path stroke="#7d4f2a" stroke-width="2" opacity=".5" d="M0 474h600M0 534h600"/><rect y="426" width="600" height="5" fill="#fff" opacity=".4"/>`,
  }),

  /** Black glass with a light of its own colour behind. */
  night: ([tone]) => {
    // From green to pink: other colours turn muddy in the dark.
    const hue = 165 + tone * 0.45
    // Only the hue of the goods counts here, and the line above squeezes it into 165 to 327: 0
    // gives 165, 200 gives 255. The stops add at most 30, so they end at 357 and never pass red.
    // The ring reaches down to 268 + 214 = 482 but is painted before the floor, which starts at
    // 440 and covers its lower end almost wholly.
    return {
      floor: 500,
      gloss: 0.3,
      dark: true,
      ground: `<defs>${ball('glow', 0.5, 0.44, 0.62, [`hsl(${hue} 80% 62%)`, `hsl(${hue + 16} 62% 34%)`, `hsl(${hue + 30} 45% 12%)`])}${shading('floor', [`hsl(${hue + 20} 45% 20%)`, `hsl(${hue + 30} 45% 8%)`], true)}</defs>
      <rect ${full} fill="url(#glow)"/><circle cx="300" cy="268" r="214" fill="none" stroke="#fff" stroke-width="3" opacity=".4"/><circle cx="300" cy="268" r="214" fill="none" stroke="hsl(${hue} 100% 75%)" stroke-width="14" opacity=".25"/>
      <rect y="440" width="600" height="160" fill="url(#floor)" opacity=".94"/>`,
    }
  },

  /** Rays, as shops like them on sale days. */
  rays: (tone) => ({
    floor: 516,
    gloss: 0.12,
    ground: `<defs>${ball('glow', 0.5, 0.5, 0.62, ['#fff', shade(tone, 12), shade(tone, -3)])}</defs><rect ${full} fill="${shade(tone, -3)}"/><rect ${full} fill="url(#glow)" opacity=".75"/>
      <g fill="#fff" opacity=".2">${Array.from({ length: 14 }, (_, ray) => `<path transform="rotate(${(ray * 360) / 14} 300 300)" d="M300 300L250-160H350z"/>`).join('')}</g>
      <path fill="${shade(tone, -12)}" opacity=".45" d="M0 600V486q300-70 600 0v114z"/>`,
  }),

  /** Two sheets of coloured paper, seen from above. */
  sheets: (tone) => ({
    floor: 0,
    ground: `<defs>${shading('low', [shade(tone, 4), shade(tone, -3)])}${shading('high', [shade(besideOf(tone), 8), shade(besideOf(tone), 2)])}${blur('soft', 7)}</defs>
      <rect ${full} fill="url(#low)"/><path d="M-20 452L620 150V-20H-20z" opacity=".3" filter="url(#soft)"/><path fill="url(#high)" d="M-20 440L620 138V-20H-20z"/>`,
  }),

  /** A linen cloth, seen from above. */
  linen: (tone) => ({
    floor: 0,
    ground: `<defs>${ball('light', 0.25, 0.2, 1, [shade(tone, 8), shade(tone, -10)])}${blur('leaf-blur', 7)}${blur('soft', 9)}</defs><rect ${full} fill="url(#light)"/>
      <g fill="none" stroke-width="26" filter="url(#soft)"><path stroke="#fff" opacity=".4" d="M-20 500Q200 420 330 620M420-20Q470 130 640 170"/><path stroke="${shade(tone, -28)}" opacity=".3" d="M-20 530Q190 450 300 630M450-20Q500 100 640 136"/></g>${leafShade('herb', 20, -80, 330, -20)}`,
  }),
} satisfies Record<string, (tone: Tone) => Backdrop>

/** Outdoors, out of focus. */
export const outside = (place: string, ground: [string, string]): Backdrop => ({
  floor: 530,
  ground: `<defs>${blur('far', 3)}${blur('near', 5)}${shading('meadow', ground, true)}</defs>
    <image href="${photo(place)}" x="-20" y="-150" width="640" height="700" preserveAspectRatio="xMidYMid slice" filter="url(#far)"/>
    <path fill="url(#meadow)" d="M-30 470q150-34 330-18t330-8v190H-30z" filter="url(#near)"/>`,
})
