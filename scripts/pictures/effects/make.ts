/**
 * Makes the animations of the gifts, in the SVGA 2 format: `npm run effects` in scripts/pictures, followed by
 * names when not all are wanted.
 */
import { type Actor, keepAnimation, stage } from './animation'
import {
  appear,
  build,
  burst,
  colors,
  cross,
  fireworks,
  lift,
  night,
  rain,
  rainbow,
  rays,
  rise,
  sea,
  shapes,
  sparksFromGift,
  twinkle,
  wind,
} from './moves'

/**
 * The size is that before scaling: in `rain` and `rise` 110 becomes anything from 66 to about 126.
 */
const small = (emoji: string, size = 110) => ({ emoji, size })
/**
 * The height of the car's middle, about 893. `wind` and `cross` must get the same height and the
 * same size, or the puffs would not come from the car.
 */
const road = stage.height * 0.55
/**
 * The yacht's middle is 80 above this line, but with a size of 460 its picture reaches 150 below
 * it. The sea follows it in the list and therefore hides that lower part.
 */
const water = stage.height * 0.66

/** By the name of the gift: seconds, and who plays. */
const animations: Record<string, [seconds: number, actors: Actor[]]> = {
  star: [2.6, [...rain(18, small('star', 90), ...shapes('star', colors.gold)), appear('glowing-star', 320)]],
  rose: [3, [...rain(34, ...shapes('petal', colors.rose)), appear('rose')]],
  lollipop: [2.6, [...rain(18, small('candy'), small('lollipop')), appear('lollipop')]],
  kiss: [2.6, [...rise(16, small('kiss-mark'), small('pink-heart', 70)), appear('kiss-mark', 340)]],
  beer: [
    2.4,
    [
      ...rise(24, ...shapes('dot', colors.gold), small('bubbles', 80)),
      appear('clinking-beer-mugs', 380, 0.16),
    ],
  ],
  heart: [
    2.8,
    [rays('ffb3c6'), ...rise(20, small('red-heart'), small('pink-heart')), appear('heart-with-ribbon')],
  ],
  balloon: [3.2, rise(18, small('balloon', 240), small('pink-heart', 80), small('balloon', 240))],
  cake: [3, [...rain(40, ...shapes('paper', colors.party)), appear('birthday-cake'), ...twinkle(12)]],
  bear: [2.8, [...rise(14, small('two-hearts')), appear('teddy-bear', 420, 0.12)]],
  fireworks: [4, [night, ...fireworks(8)]],
  ring: [3, [rays('bfe9ff'), appear('ring'), ...twinkle(22, colors.sky)]],
  car: [2.8, [...wind(460, road), cross('racing-car', 460, road)]],
  crown: [3, [rays(), ...sparksFromGift(shapes('star', colors.gold)), appear('crown', 420), ...twinkle(16)]],
  yacht: [4.4, [cross('motor-boat', 460, water - 80, 0.05), ...sea(water), ...twinkle(10, colors.sky)]],
  rocket: [3.6, lift('rocket')],
  castle: [5, [night, ...fireworks(7, 0.12), ...build('castle', 620)]],

  microphone: [
    2.6,
    [...rise(18, small('musical-notes'), ...shapes('star', colors.party)), appear('studio-microphone')],
  ],
  coffee: [2.4, [...rise(12, small('brown-heart', 80)), appear('hot-beverage')]],
  diamond: [3, [rays('bfe9ff'), appear('gem-stone'), ...twinkle(24, colors.sky)]],

  letter: [
    2.6,
    [
      ...rise(12, small('pink-heart', 90)),
      ...sparksFromGift([small('red-heart', 90), small('pink-heart', 90)], 18),
      appear('love-letter'),
    ],
  ],
  tea: [2.4, [...rise(14, small('pink-heart', 80), small('bubbles', 80)), appear('bubble-tea')]],
  bouquet: [
    3,
    [...rain(26, small('cherry-blossom', 90), ...shapes('petal', colors.rose)), appear('bouquet')],
  ],

  carousel: [3, [rays('ffd1e8'), appear('carousel-horse', 420, 0.02), ...twinkle(18, colors.party, 340)]],
  unicorn: [
    3.6,
    [...rainbow('unicorn'), ...burst(0.6, { x: 640, y: 840 }, 18, shapes('star', colors.party))],
  ],
}

/**
 * Names are the keys of the table, which are also the names of the files. A name that isn't there
 * matches nothing and is passed over silently.
 */
const asked = process.argv.slice(2)
// The actors of every gift exist by now, as the table was filled when the module loaded; only
// drawing and writing are spared for those not asked for. Each file is finished before the next
// begins.
for (const [name, [seconds, actors]] of Object.entries(animations))
  if (!asked.length || asked.includes(name)) await keepAnimation(name, seconds, actors)
