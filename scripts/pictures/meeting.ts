/*
 * Draws six larger scenes as SVG strings and lists them in `meeting` with their files, sizes and,
 * for some, a quality. Each function builds its scene from small local helpers and the shared
 * shapes, painting from back to front, so the order of the pieces in a template decides what
 * covers what. The scattered skies and leaves take their places from `dice`, which each of those
 * functions calls for itself with a fixed number. Only the lucky draw contains text and goes
 * through `lettered`. All this runs while the module loads, including the reading of the font
 * files.
 */
import { emoji, icon } from './emoji'
import { headline, lettered, line } from './lettering'
import { at, coin, purse, rays, stops, svg, thing, twinkle } from './shapes'
import { dice } from './studio'

/** Pictures around meeting strangers: paper notes, the photo wall, the wish wall and the youth mode. */

/** A letter in a bottle, for dark pages. */
function bottle() {
  // One band of water. Each repeat is a crest and a trough, 200 wide together, so five of them run
  // 1000 from `shift - 150` and cover the 600 of the picture for the shifts used here. A curve
  // reaches half the height of its control point, so the surface swings 17 around `top`. The shift
  // is written into the path because a transform would move the clipping pool along with the
  // water. The three ids must differ, or the bands would share one gradient.
  const wave = (top: number, from: string, to: string, id: string, shift: number) =>
    `<defs><linearGradient id="${id}" x2="0" y2="1">${stops(from, to)}</linearGradient></defs>
    <path clip-path="url(#pool)" fill="url(#${id})" d="M${shift - 150} ${top}${'q50-34 100 0t100 0'.repeat(5)}V600H-150z"/>`
  // The far water comes before the bottle and the two nearer bands after it, so the bottle seems
  // to float in between. The cork is drawn before the glass because its lower end, down to y =
  // 120, sits inside the neck that begins at 104. The warm light is clipped to the belly of the
  // bottle, and both lie in the rotated group so that they tilt together.
  return svg(
    600,
    600,
    `<defs>
      <clipPath id="pool"><ellipse cx="300" cy="484" rx="292" ry="106"/></clipPath>
      <clipPath id="inside"><path d="M192 230H408V466a40 40 0 0 1-40 40H232a40 40 0 0 1-40-40z"/></clipPath>
      <radialGradient id="halo">${stops('#bfd4ff88', '#8fa8ff33', '#8fa8ff00')}</radialGradient>
      <radialGradient id="warm">${stops('#fff3d0ee', '#ffe3b077', '#ffe3b000')}</radialGradient>
      <linearGradient id="glass" x2="1">${stops('#f2fcffd9', '#b5e4fa8c', '#8fcdf599', '#d9f3ffcc')}</linearGradient>
      <linearGradient id="cork" x2="1">${stops('#e8b47c', '#c98d56', '#a86c3c')}</linearGradient>
    </defs>
    <circle cx="300" cy="280" r="280" fill="url(#halo)"/>
    ${twinkle(96, 170, 22)}${twinkle(510, 250, 16, '#ffe9a8')}${twinkle(150, 80, 10, '#ffe9a8')}${twinkle(210, 132, 7)}${twinkle(480, 96, 9)}${twinkle(62, 300, 8)}${twinkle(545, 350, 8)}
    ${wave(428, '#c9e8ff', '#8fc8fa', 'far', 0)}
    <g transform="rotate(19 300 330)">
      <path fill="url(#cork)" d="M272 52q28-10 56 0l-4 68h-48z"/><ellipse cx="300" cy="52" rx="28" ry="7" fill="#f2c795"/>
      <path fill="url(#glass)" stroke="#fff" stroke-width="6" stroke-linejoin="round" d="M268 104h64v68c0 32 76 46 76 118v176a40 40 0 0 1-40 40H232a40 40 0 0 1-40-40V290c0-72 76-86 76-118z"/>
      <circle cx="300" cy="362" r="120" fill="url(#warm)" clip-path="url(#inside)"/>
      ${at(222, 282, emoji('love-letter', 156))}
      <rect x="258" y="92" width="84" height="22" rx="11" fill="#e6f7ff" stroke="#fff" stroke-width="5"/>
      <path fill="none" stroke="#fff" stroke-width="13" stroke-linecap="round" opacity=".9" d="M216 400V298c0-32 16-50 36-66M216 436v4"/>
      <path fill="none" stroke="#fff" stroke-width="6" stroke-linecap="round" opacity=".6" d="M386 300v130"/>
    </g>
    ${wave(470, '#9fd4ffee', '#5f9df5', 'middle', -60)}${wave(522, '#7fb8ff', '#4a74ea', 'near', -10)}
    <path fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round" opacity=".55" d="M96 498q22-12 46 0M402 494q26-14 54 0M250 548q24-12 50 0"/>`,
  )
}

/** Drifts in layers over dark pages. Its edges are empty, so that it can be laid side by side. */
function driftingSky() {
  const size = 750
  const { between, pick } = dice(8)
  // Centres keep 8 away from the edges and the largest radius is 2.4, so no grain is cut at a
  // seam.
  const dust = Array.from(
    { length: 46 },
    () =>
      `<circle cx="${between(8, size - 8)}" cy="${between(8, size - 8)}" r="${between(0.8, 2.4)}" fill="${pick(['#fff', '#cfd6ff', '#ffe6b8'])}" opacity="${between(0.25, 0.7)}"/>`,
  )
  // These are larger than the dust, up to size 11, and so keep a wider margin of 30.
  const stars = Array.from({ length: 9 }, () =>
    twinkle(between(30, size - 30), between(30, size - 30), between(5, 11), pick(['#fff', '#ffe6b8']), 0.6),
  )
  // Both shapes share the corners 26, 12 and 62, -26, so the fold joins the wing without a gap.
  // The nose points to the upper right.
  const plane = `<path fill="#fff" opacity=".75" d="M0 0 62-26 40 26 26 12z"/><path fill="#aab4ff" opacity=".8" d="M26 12 62-26 14 6 18 28z"/>`
  // Starts just behind the plane, makes a loop and runs off to the left, in the plane's own
  // coordinates, so that both are placed and turned as one.
  const trail = `<path fill="none" stroke="#fff" stroke-width="2" stroke-dasharray="3 9" stroke-linecap="round" opacity=".35" d="M-8 12c-34 20-66 10-58-10s34-8 20 14-56 24-86 14"/>`
  // Centred on the origin, with the light band measured in shares of the radius. In the path a
  // minus sign also separates two numbers: radius 26 gives about `M-18.2-5.2`. The radius must
  // therefore be positive, since a negative one would put two minus signs side by side.
  const planet = (radius: number, light: string, deep: string, id: string) =>
    `<defs><linearGradient id="${id}" x2=".7" y2="1">${stops(light, deep)}</linearGradient></defs><circle r="${radius}" fill="url(#${id})"/>
    <path fill="#fff" opacity=".25" d="M${-radius * 0.7}-${radius * 0.2}q${radius * 0.7} ${radius * 0.3} ${radius * 1.3}-${radius * 0.1}v${radius * 0.18}q-${radius * 0.6} ${radius * 0.36}-${radius * 1.3} ${radius * 0.1}z"/>`
  // Only the front half of a ring: it starts near the left rim, swings out, crosses below the
  // middle and returns to the right rim. The missing back half makes it seem to pass behind the
  // planet. It has to be added after the planet, or the disc would cover it.
  const ring = (radius: number) =>
    `<path fill="none" stroke="#ffe6b8" stroke-width="4" stroke-linecap="round" d="M${-radius * 0.9}-${radius * 0.3}C-${radius * 2.2} ${radius * 0.5}-${radius} ${radius * 0.7} 0 ${radius * 0.42}S${radius * 2.3}-${radius * 0.7} ${radius * 0.92}-${radius * 0.36}"/>`
  return svg(
    size,
    size,
    `${dust.join('')}${stars.join('')}
    <g opacity=".6">${at(590, 170, planet(26, '#ffc9b0', '#ff8fa8', 'rosy') + ring(26), -12)}${at(130, 560, planet(17, '#b9f0e0', '#5fb8d8', 'sea'))}${at(420, 660, planet(10, '#d9ceff', '#9b86ff', 'lilac'))}</g>
    ${at(220, 190, plane + trail, -8)}${at(560, 470, `<g transform="scale(.7)">${plane}${trail}</g>`, -22)}`,
  )
}

/** Looks down on the wishes: many small stars, few large ones, and a faint milky way. */
function wishingSky() {
  const { between, pick } = dice(12)
  const dots = Array.from({ length: 260 }, () => {
    // The sixth power pushes most values close to zero. A draw of 0.5 becomes about 0.016 and
    // gives a radius of 1.24, while 0.9 becomes 0.53 and gives 2.69. The radius stays between 1.2
    // and 4.
    const large = between(0, 1) ** 6
    return `<circle cx="${between(0, 750)}" cy="${between(0, 1624)}" r="${1.2 + large * 2.8}" fill="${pick(['#fff', '#c9ceff', '#ffe3b0', '#c9e6ff'])}" opacity="${between(0.25, 0.9)}"/>`
  })
  // Twinkles stop at y = 1100 of 1624, so the lowest part has dots alone.
  const stars = Array.from({ length: 12 }, () =>
    twinkle(
      between(30, 720),
      between(60, 1100),
      between(7, 15),
      pick(['#fff', '#ffe3b0']),
      between(0.5, 0.9),
    ),
  )
  // The two tilted clouds turn around their own centres, so moving one means changing its centre
  // in `rotate` as well.
  return svg(
    750,
    1624,
    `<defs><linearGradient id="night" x2=".2" y2="1">${stops('#0f0c33', '#1a1450', '#2a1f72', '#3a2a86')}</linearGradient>
      <radialGradient id="cloud">${stops('#7b6bff55', '#5a4be022', '#5a4be000')}</radialGradient></defs>
    <rect width="750" height="1624" fill="url(#night)"/>
    <g fill="url(#cloud)"><ellipse cx="600" cy="330" rx="520" ry="230" transform="rotate(-38 600 330)"/><ellipse cx="160" cy="800" rx="520" ry="260" transform="rotate(-38 160 800)"/><ellipse cx="420" cy="1560" rx="640" ry="330"/></g>
    ${dots.join('')}${stars.join('')}`,
  )
}

/** A house in a tree, where children are safe: the lower edge follows the meadow. */
function treeHouse() {
  const { between, pick } = dice(5)
  // Later circles cover earlier ones, so colours are listed from the back to the front, dark
  // first. The index picks them in equal runs: with 72 circles and four colours, 0 to 17 take the
  // first and 54 to 71 the last. As the index stays below `count`, the pick never runs past the
  // list.
  const leaves = (x: number, y: number, reach: number, colours: string[], count: number) =>
    Array.from({ length: count }, (_, index) => {
      const turn = between(0, 2 * Math.PI)
      // The square root spreads the circles evenly over the area; without it they would crowd in
      // the middle. A draw of 0.25 lands at half the reach.
      const far = Math.sqrt(between(0, 1)) * reach
      // Stretches the round scatter into a wide crown. With reach 104, centres go up to 156
      // sideways and 75 up or down, and the circles add as much as 44 to that.
      return `<circle cx="${x + Math.cos(turn) * far * 1.5}" cy="${y + Math.sin(turn) * far * 0.72}" r="${between(24, 44)}" fill="${colours[Math.floor((index / count) * colours.length)]}"/>`
    }).join('')
  const cloud = (x: number, y: number, size: number) =>
    `<path transform="translate(${x} ${y}) scale(${size})" fill="#fff" opacity=".85" d="M-50 0a20 20 0 0 1 6-39 30 30 0 0 1 56-8 24 24 0 0 1 38 12A18 18 0 0 1 56 0z"/>`
  const blossoms = Array.from({ length: 34 }, () => {
    const x = between(10, 740)
    // Heights run from 360 to 394. The scene's edge lies at 388 on the far right, so the clip may
    // trim a low blossom there.
    return `<circle cx="${x}" cy="${372 + between(-12, 22)}" r="${between(2, 4)}" fill="${pick(['#fff', '#ffe27a', '#ffb3c6'])}"/>`
  })
  const board = (x: number, y: number, width: number, height: number, colour: string) =>
    `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="2" fill="${colour}"/>`
  // The clip cuts everything to the curved lower edge and leaves the rest transparent. The big
  // crown lies behind the house, and two small tufts drawn afterwards overlap it, which sets the
  // house into the tree. The children stand in a nested `svg` because it clips its content: they
  // reach down to 52, its height is 51, and so they end at the window's lower frame.
  return svg(
    750,
    420,
    `<defs><linearGradient id="air" x2="0" y2="1">${stops('#8fc9ff', '#cfeaff', '#fff3d9')}</linearGradient>
      <linearGradient id="meadow" x2="0" y2="1">${stops('#a5e08a', '#6cc26b')}</linearGradient>
      <linearGradient id="trunk" x2="1">${stops('#a8744a', '#7d5133')}</linearGradient>
      <linearGradient id="lit" x2="0" y2="1">${stops('#fff1b8', '#ffcf6b')}</linearGradient>
      <clipPath id="scene"><path d="M0 0H750V388Q560 426 375 404T0 396z"/></clipPath></defs>
    <g clip-path="url(#scene)">
      <rect width="750" height="420" fill="url(#air)"/>
      <circle cx="118" cy="96" r="70" fill="#fff6cf" opacity=".5"/><circle cx="118" cy="96" r="42" fill="#ffdf7a"/>
      ${cloud(240, 92, 0.9)}${cloud(676, 84, 1.1)}${cloud(60, 196, 0.7)}
      <path fill="#bfe6c9" d="M0 300Q120 220 260 290T520 270 750 280V420H0z"/><path fill="#a3dba6" d="M0 340Q160 270 330 330T750 310V420H0z"/>
      ${at(596, 150, emoji('kite', 74), 8)}
      <path fill="url(#meadow)" d="M0 364Q200 326 400 350T750 346V420H0z"/>
      <path fill="url(#trunk)" d="M352 372C370 330 364 250 352 180H420C410 250 408 330 436 372 410 362 378 362 352 372z"/>
      <path fill="none" stroke="#8a5a3a" stroke-width="16" stroke-linecap="round" d="M362 250Q320 226 286 190M412 246Q470 224 500 186"/>
      ${leaves(392, 118, 104, ['#4fa565', '#5cb56c', '#6fc577', '#86d486'], 72)}
      <g>
        ${board(280, 246, 226, 13, '#8a5636')}${board(288, 259, 8, 18, '#7d4d30')}${board(488, 259, 8, 18, '#7d4d30')}
        <path fill="#f2c48c" d="M308 152H476V246H308z"/><path stroke="#dba76c" stroke-width="3" d="M308 171H476M308 190H476M308 209H476M308 228H476"/>
        <path fill="#f0705a" d="M288 158 392 84 496 158 484 170 392 106 300 170z"/><path fill="#f8a08c" d="M300 170 392 106 484 170z"/><circle cx="392" cy="144" r="11" fill="url(#lit)" stroke="#fff" stroke-width="4"/>
        <rect x="322" y="176" width="88" height="54" rx="8" fill="url(#lit)" stroke="#fff" stroke-width="5"/>
        <svg x="322" y="176" width="88" height="51">${at(2, 8, emoji('girl', 44))}${at(42, 8, emoji('boy', 44))}</svg>
        <path fill="#a5673f" d="M428 246V196a17 17 0 0 1 34 0V246z"/><circle cx="454" cy="220" r="2.500" fill="#ffdf7a"/>
        <g stroke="#a5673f" stroke-width="5" stroke-linecap="round"><path d="M444 258 456 366M468 258 482 366"/><path stroke-width="4" d="M446 276h24M448 294h25M450 312h25M452 330h26M454 348h26"/></g>
        <path stroke="#c99a6a" stroke-width="3" d="M290 200V322M318 200V322"/><rect x="282" y="320" width="44" height="8" rx="4" fill="#f0705a"/>
      </g>
      ${leaves(300, 96, 22, ['#6fc577', '#86d486'], 7)}${leaves(500, 100, 20, ['#6fc577', '#86d486'], 7)}
      ${at(196, 306, emoji('dog', 74))}${at(556, 316, emoji('books', 56))}${at(610, 322, emoji('soccer-ball', 38))}${at(86, 312, emoji('sunflower', 62))}${at(670, 316, emoji('tulip', 50))}
      ${blossoms.join('')}
    </g>`,
  )
}

/** A spent pile of cards that can be dealt anew. */
function cardPile() {
  // A card is drawn upright around x = 180 and turned about 180, 300, a point below the picture,
  // so that different turns open like a fan. All cards land in one picture, so each needs its own
  // gradient id.
  const card = (turn: number, light: string, deep: string, thing: string, id: string) =>
    `<defs><linearGradient id="${id}" x2=".6" y2="1">${stops(light, deep)}</linearGradient></defs>
    <g transform="rotate(${turn} 180 300)"><rect x="116" y="42" width="128" height="172" rx="18" fill="#fff"/><rect x="124" y="50" width="112" height="126" rx="12" fill="url(#${id})"/>
    ${at(144, 76, emoji(thing, 72))}<rect x="126" y="186" width="58" height="9" rx="4.500" fill="#d5d8ee"/><circle cx="226" cy="191" r="7" fill="#ff8fa8"/></g>`
  // The shadow filter sits on a group outside the rotation, so shadows fall straight down however
  // a card is turned. The upright card comes last to lie on top. The button and its icon share the
  // centre 180, 216: the icon starts at 161 and is 38 wide.
  return svg(
    360,
    260,
    `<defs><filter id="lift" x="-20%" y="-20%" width="140%" height="150%"><feDropShadow dy="5" stdDeviation="6" flood-color="#3a3f8f" flood-opacity=".22"/></filter>
      <linearGradient id="again" x2=".6" y2="1">${stops('#8b8fff', '#5b5fef')}</linearGradient></defs>
    ${twinkle(44, 70, 13, '#ffcf5c')}${twinkle(322, 60, 10, '#ff9db5')}${twinkle(24, 160, 7, '#8b8fff')}${twinkle(338, 150, 8, '#ffcf5c')}
    <g filter="url(#lift)">${card(-23, '#ffd9c7', '#ffa3ae', 'cat-face', 'left')}</g><g filter="url(#lift)">${card(23, '#cfe6ff', '#8fb7ff', 'panda', 'right')}</g><g filter="url(#lift)">${card(0, '#e3dcff', '#a99aff', 'sleeping-face', 'top')}</g>
    <circle cx="180" cy="216" r="34" fill="#fff"/><circle cx="180" cy="216" r="28" fill="url(#again)"/>${at(161, 197, icon('mingcute', 'refresh-2-fill', 38))}`,
  )
}

/** A machine for draws. Its nine prizes lie over the dark field. */
function luckyDraw() {
  // Rays, field and frame share the centre 375, 672. The bulbs are dashes of length zero whose
  // round caps show as dots 14 wide, every 54; the yellow ones are offset by 27 to fall halfway
  // between the white. Their track at 59 runs along the middle of the frame, which spans 40 to 78.
  // The foot comes before the frame, which hides its top edge. The fade at the bottom ends in the
  // last colour of the glow, so the rays vanish into a plain ground.
  return svg(
    750,
    1338,
    `<defs><radialGradient id="glow" cy=".42" r=".7">${stops('#5f7dff', '#2a38f5', '#1015f2')}</radialGradient>
      <linearGradient id="frame" x2="0" y2="1">${stops('#ff8fa3', '#ff4f6e', '#e0345a')}</linearGradient>
      <linearGradient id="foot" x2="0" y2="1">${stops('#ff6f88', '#d42c52')}</linearGradient></defs>
    <rect width="750" height="1338" fill="url(#glow)"/><g fill="#fff" opacity=".07">${rays(375, 672, 1100)}</g>
    ${twinkle(90, 150, 18, '#ffe9a8')}${twinkle(660, 190, 22)}${twinkle(610, 90, 10, '#ffe9a8')}${twinkle(170, 330, 10)}${twinkle(700, 340, 9, '#ffe9a8')}
    ${headline(375, 224, 124, '幸运抽奖', '#fff', 'text-anchor="middle" stroke="#0a0d9c" stroke-width="22" stroke-linejoin="round" paint-order="stroke"')}
    <rect x="205" y="264" width="340" height="56" rx="28" fill="#ffd94d"/>${line(375, 303, 30, '看看好运停在哪里', '#8a3a10', 'text-anchor="middle"')}
    <defs><linearGradient id="end" x2="0" y2="1">${stops('#1015f200', '#1015f2')}</linearGradient></defs><rect y="1000" width="750" height="338" fill="url(#end)"/>
    <ellipse cx="375" cy="1120" rx="330" ry="34" fill="#0a0d9c" opacity=".5"/>
    <path fill="url(#foot)" d="M96 930H654L690 1100a24 24 0 0 1-24 26H84a24 24 0 0 1-24-26z"/>
    <rect x="40" y="357" width="670" height="630" rx="54" fill="url(#frame)"/><rect x="78" y="395" width="594" height="554" rx="36" fill="#b3283f"/>
    <g fill="none" stroke-width="14" stroke-linecap="round"><rect x="59" y="376" width="632" height="592" rx="44" stroke="#fff" stroke-dasharray="0 54"/><rect x="59" y="376" width="632" height="592" rx="44" stroke="#ffe27a" stroke-dasharray="0 54" stroke-dashoffset="27"/></g>
    ${thing('wrapped-gift', 190, 1064, 150, -8)}${purse(375, 1050, 190)}${thing('red-envelope', 562, 1064, 140, 10)}
    ${coin(104, 1180, 72, -14)}${coin(290, 1204, 60, 8)}${coin(470, 1198, 76, -6)}${coin(648, 1180, 62, 12)}`,
  )
}

/**
 * Width and height repeat the numbers inside each drawing, so a change of size has to be made in
 * both places.
 */
export const meeting = [
  {
    file: 'app/static/luck.webp',
    markup: lettered(luckyDraw()),
    width: 750,
    height: 1338,
    quality: 70,
  },
  { file: 'server/assets/play/bottles2.png', markup: bottle(), width: 600, height: 600 },
  { file: 'app/static/waterfall/foreground.png', markup: driftingSky(), width: 750, height: 750 },
  { file: 'app/static/wish-wall.webp', markup: wishingSky(), width: 750, height: 1624, quality: 60 },
  { file: 'app/static/young.webp', markup: treeHouse(), width: 750, height: 420 },
  { file: 'app/static/refresh-cards.webp', markup: cardPile(), width: 360, height: 260 },
]
