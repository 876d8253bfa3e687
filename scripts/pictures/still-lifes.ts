/*
 * Composes square pictures of emoji on a table as markup, from a table of scenes. For each scene,
 * room draws the backdrop with its blurred lamps and arrange puts the things on top in the order
 * given. Where a drawing really ends is known only once a browser has laid it out, so arrange
 * leaves shadows unfinished and marks their groups. The markup therefore carries the source of
 * settle as a script, which measures the drawings in the page and completes them.
 */
import { emoji } from './emoji'
import { dice } from './studio'

/**
 * Things are placed by hand in these pixels, and the table's edge near 480 is written out as a
 * number in several places, so changing this alone would not scale the pictures.
 */
const size = 720

/** What lies on the table: name, middle, foot, size and a slight turn. Those behind come first. */
type Thing = [name: string, x: number, foot: number, size: number, turn?: number]

/**
 * The foot of a thing also decides how it is treated: from 480 down it stands on the table with a
 * shadow and a reflection, above that it hangs or stands in the background without them.
 */
interface StillLife {
  /** Upper and lower colour of the room, the table, and the blurred lamps behind. */
  room: [string, string]
  table: [string, string]
  lamps?: string[]
  things: Thing[]
}

/**
 * The key becomes the file name. The position gives the seed, so moving a scene changes its lamps
 * and the grain of its table.
 */
const scenes: Record<string, StillLife> = {
  'coffee-break': {
    room: ['#5b3a2a', '#a8704a'],
    table: ['#8a5a3a', '#4f2f1f'],
    lamps: ['#ffcf8a', '#ff9d5c', '#ffe9c4'],
    things: [
      ['potted-plant', 590, 500, 230],
      ['open-book', 190, 590, 230, -4],
      ['hot-beverage', 400, 620, 330],
      ['croissant', 580, 660, 190, 8],
    ],
  },
  'bubble-tea': {
    room: ['#ffd9e4', '#ffb3c9'],
    table: ['#fff3f6', '#ffc9d8'],
    lamps: ['#ffffff', '#fff0b8', '#ff9dbb'],
    things: [
      ['bubble-tea', 270, 610, 390],
      ['bubble-tea', 480, 560, 300, 4],
      ['doughnut', 560, 660, 180],
      ['cherry-blossom', 110, 660, 90, -12],
    ],
  },
  'ramen-night': {
    room: ['#1c1426', '#5a2430'],
    table: ['#6e3326', '#2e1518'],
    lamps: ['#ff5c4a', '#ffb04a', '#ff7f6b'],
    things: [
      ['red-paper-lantern', 140, 290, 190],
      ['red-paper-lantern', 590, 250, 150],
      ['steaming-bowl', 350, 650, 460],
      ['dumpling', 600, 660, 170],
    ],
  },
  sushi: {
    room: ['#243b3a', '#4f7a6c'],
    table: ['#d9c3a0', '#a98a63'],
    lamps: ['#cfe8c8', '#ffe2a8'],
    things: [
      ['sake', 580, 540, 260],
      ['bento-box', 270, 590, 360],
      ['sushi', 500, 660, 220, 4],
    ],
  },
  birthday: {
    room: ['#6b5bd6', '#ff9dbf'],
    table: ['#ffe0ea', '#e79bbd'],
    lamps: ['#ffe27a', '#ffffff', '#9fd8ff', '#ff8fb0'],
    things: [
      ['balloon', 130, 360, 230, -8],
      ['balloon', 600, 330, 200, 8],
      ['wrapped-gift', 590, 640, 190],
      ['birthday-cake', 350, 650, 400],
      ['party-popper', 120, 660, 150],
    ],
  },
  'summer-fruit': {
    room: ['#bff0e0', '#7fd6c2'],
    table: ['#f4fffa', '#b3e8d8'],
    lamps: ['#ffffff', '#eaffc8'],
    things: [
      ['pineapple', 170, 560, 330, -5],
      ['watermelon', 450, 600, 350],
      ['strawberry', 250, 660, 170, 6],
      ['lemon', 590, 660, 150],
      ['blueberries', 420, 670, 130],
    ],
  },
  'burger-time': {
    room: ['#ffcf5c', '#ffa63d'],
    table: ['#ffe9b8', '#f2b04a'],
    lamps: ['#fff6d8', '#ff8a4a'],
    things: [
      ['cup-with-straw', 570, 580, 290],
      ['french-fries', 160, 600, 280, -4],
      ['hamburger', 370, 655, 350],
    ],
  },
  'my-cat': {
    room: ['#cfd9f5', '#f5e3d4'],
    table: ['#d9b28a', '#a87c58'],
    lamps: ['#ffffff', '#fff1cf'],
    things: [
      ['potted-plant', 600, 510, 240],
      ['cat', 330, 640, 450],
      ['yarn', 580, 665, 150],
    ],
  },
  'good-dog': {
    room: ['#9fd3ff', '#e4f5ff'],
    table: ['#8ccf6a', '#4f9a44'],
    lamps: ['#ffffff', '#e9ffd4'],
    things: [
      ['deciduous-tree', 590, 470, 320],
      ['dog', 330, 645, 440],
      ['tennis', 560, 665, 120],
    ],
  },
  'quiet-evening': {
    room: ['#27305e', '#6a5a8f'],
    table: ['#7a5648', '#3d2a33'],
    lamps: ['#ffd48a', '#ffb86b'],
    things: [
      ['window', 180, 400, 290],
      ['books', 560, 580, 250],
      ['candle', 400, 600, 230],
      ['teacup-without-handle', 240, 655, 210],
      ['glasses', 540, 665, 150, -6],
    ],
  },
  'my-music': {
    room: ['#2a1858', '#7a2f9a'],
    table: ['#4a2478', '#1d0f3d'],
    lamps: ['#ff6bd0', '#6be0ff', '#a98bff'],
    things: [
      ['guitar', 210, 630, 440, -6],
      ['headphone', 490, 620, 300],
      ['studio-microphone', 640, 665, 150],
    ],
  },
  packed: {
    room: ['#7fc4ff', '#e3f4ff'],
    table: ['#f5e6c8', '#d9bb8a'],
    lamps: ['#ffffff', '#fff2c4'],
    things: [
      ['airplane', 530, 250, 190, -6],
      ['globe-showing-asia-australia', 590, 590, 230],
      ['luggage', 300, 630, 400],
      ['camera', 490, 665, 200, 4],
      ['sunglasses', 130, 665, 150],
    ],
  },
  'flowers-for-you': {
    room: ['#ffe3e3', '#ffc1cc'],
    table: ['#fff5f0', '#f2c4c4'],
    lamps: ['#ffffff', '#ffd9a8'],
    things: [
      ['bouquet', 330, 630, 470, 6],
      ['love-letter', 560, 660, 190, -6],
      ['chocolate-bar', 130, 665, 140, 8],
    ],
  },
  'friday-night': {
    room: ['#1b2340', '#40356b'],
    table: ['#8a4f2f', '#3f2320'],
    lamps: ['#ffb347', '#ff6b6b', '#6bc9ff', '#ffe08a'],
    things: [
      ['pizza', 190, 640, 290, -6],
      ['clinking-beer-mugs', 430, 620, 370],
      ['french-fries', 620, 665, 170],
    ],
  },
  'game-on': {
    room: ['#0f1638', '#3a2380'],
    table: ['#2b2f6e', '#10122e'],
    lamps: ['#4af0ff', '#ff4ad0', '#8f6bff'],
    things: [
      ['television', 350, 520, 390],
      ['video-game', 330, 655, 260],
      ['popcorn', 590, 660, 220],
    ],
  },
  'mid-autumn': {
    room: ['#16244f', '#3f4f8f'],
    table: ['#b06a3a', '#5f3322'],
    lamps: ['#ffe2a0', '#ffc46b'],
    things: [
      ['full-moon', 520, 300, 240],
      ['red-paper-lantern', 120, 300, 190],
      ['teapot', 530, 620, 280],
      ['moon-cake', 270, 655, 290],
    ],
  },
  'hot-pot': {
    room: ['#3a1418', '#9a3a2a'],
    table: ['#5a2a22', '#2a1214'],
    lamps: ['#ffb04a', '#ff6b4a'],
    things: [
      ['leafy-green', 130, 610, 210, -8],
      ['shallow-pan-of-food', 370, 640, 440],
      ['hot-pepper', 610, 640, 160, 12],
      ['mushroom', 580, 670, 110],
      ['shrimp', 140, 670, 120],
    ],
  },
  'match-day': {
    room: ['#ff8a4a', '#ffc98a'],
    table: ['#d98a4f', '#a85a2f'],
    lamps: ['#fff0d0', '#ffffff'],
    things: [
      ['trophy', 160, 560, 260],
      ['basketball', 380, 630, 330],
      ['running-shoe', 570, 665, 230],
    ],
  },
}

function room({ room: [high, low], table: [near, far], lamps = [] }: StillLife, seed: number) {
  const { between, pick } = dice(seed)
  // Lamp centres stay above 430. The largest can reach down to 482, but the table is painted after
  // them and covers what passes its edge.
  const spots = Array.from({ length: 26 }, () => {
    const radius = between(14, 52)
    return `<circle cx="${between(0, size)}" cy="${between(-20, 430)}" r="${radius}" fill="${pick(lamps)}" opacity="${between(0.12, 0.5)}"/>`
  })
  // Room, lamps and table edge are blurred as if out of focus. The table sticks out 20 on either
  // side so that the blur does not fade it at the picture's borders. Grain noise is stretched
  // sideways into streaks and made black, with 0.9 times its red minus 0.36 as opacity: red 0.6
  // gives 0.18, and anything up to 0.4 gives nothing. The edge gradient is not used here, but by
  // the last rectangle of the finished picture.
  return `<defs>
      <linearGradient id="room" x2="0" y2="1"><stop stop-color="${high}"/><stop offset="1" stop-color="${low}"/></linearGradient>
      <linearGradient id="table" x2="0" y2="1"><stop stop-color="${far}"/><stop offset=".35" stop-color="${near}"/><stop offset="1" stop-color="${far}"/></linearGradient>
      <radialGradient id="edge" r=".75"><stop offset=".35" stop-opacity="0"/><stop offset="1" stop-opacity=".28"/></radialGradient>
      <filter id="far" x="-10%" y="-10%" width="120%" height="120%"><feGaussianBlur stdDeviation="5"/></filter>
      <filter id="shade" x="-50%" y="-200%" width="200%" height="500%"><feGaussianBlur stdDeviation="9 5"/></filter>
      <filter id="gloss" x="-10%" y="-10%" width="120%" height="120%"><feGaussianBlur stdDeviation="4"/></filter>
      <filter id="grain"><feTurbulence type="fractalNoise" baseFrequency=".006 .12" numOctaves="4" seed="${seed}"/><feColorMatrix values="0 0 0 0 0  0 0 0 0 0  0 0 0 0 0  .9 0 0 0 -.36"/></filter>
    </defs>
    <rect width="${size}" height="${size}" fill="url(#room)"/>
    <g filter="url(#far)">${spots.join('')}<rect x="-20" y="478" width="760" height="300" fill="url(#table)"/></g>
    <rect y="482" width="${size}" height="240" filter="url(#grain)" opacity=".35"/>`
}

function arrange(things: Thing[]) {
  return things
    .map(([name, x, foot, side, turn = 0]) => {
      // Places a square by the middle of its lower edge and turns it about that same point, so a
      // tilt does not move the foot. Middle 400, foot 620 and size 330 put the corner at 235, 290.
      const drawing = `<g transform="translate(${x - side / 2} ${foot - side}) rotate(${turn} ${side / 2} ${side})">${emoji(name, side)}</g>`
      // Such a thing is not on the table, like a lantern with its foot at 290. Without the
      // data-foot mark, settle passes it by.
      if (foot < 480) return drawing
      // settle relies on the order of these three children: mirror image, shadow, drawing. The
      // ellipse has no radii yet and stays invisible until settle sets them. The mirror turns y
      // into twice the foot minus y, so both images meet at the foot line.
      return `<g data-foot="${foot}">
        <g transform="translate(0 ${foot * 2}) scale(1 -1)" opacity=".16" filter="url(#gloss)">${drawing}</g>
        <ellipse cy="${foot}" opacity=".42" filter="url(#shade)"/>
        ${drawing}
      </g>`
    })
    .join('')
}

/** Drawings leave different margins: sets each thing right onto its shadow and mirror image. Runs in the page. */
function settle() {
  // This function reaches the page as text, so it may use only what it declares itself and what
  // the browser offers; a constant such as size would be undefined there. It compares page pixels
  // with the picture's own units, which agree only if the picture lies unscaled in the page's
  // upper left corner.
  for (const thing of document.querySelectorAll<SVGGElement>('[data-foot]')) {
    const [mirrored, shadow, drawing] = [...thing.children] as [Element, Element, Element]
    // Shapes inside defs, mask or clipPath are not painted where they stand and would falsify the
    // measures. At least one painted shape must remain, since the largest of no numbers is minus
    // infinity.
    const areas = [...drawing.querySelectorAll('path, circle, ellipse, rect')]
      .filter((part) => !part.closest('defs, mask, clipPath'))
      .map((part) => part.getBoundingClientRect())
    const foot = Math.max(...areas.map(({ bottom }) => bottom))
    const left = Math.min(...areas.map(({ x }) => x))
    const width = Math.max(...areas.map(({ right }) => right)) - left
    // The empty margin below the drawing: a foot of 620 and a lowest point at 600 give 20, the way
    // down to the table.
    const drop = Number(thing.dataset.foot) - foot
    // Both copies get the same shift. The mirror image sits in a flipped group, so there it goes
    // up the screen, and the two close the gap from both sides.
    for (const part of [mirrored, drawing])
      part.firstElementChild!.setAttribute('style', `translate: 0 ${drop}px`)
    // The shadow follows the painted width and not the square, so narrow things get narrow
    // shadows: 300 wide gives radii of 141 and 17.5. The values measured before the shift still
    // serve, as that shift runs downwards.
    shadow.setAttribute('cx', `${left + width / 2}`)
    shadow.setAttribute('rx', `${width * 0.47}`)
    shadow.setAttribute('ry', `${width * 0.045 + 4}`)
  }
}

/**
 * The darkened border goes over everything, things included. The script stands after the drawing,
 * so the groups it looks for already exist when it runs. Seeds start at 1 and follow the order of
 * the scenes.
 */
export const stillLifes = Object.entries(scenes).map(([name, scene], index) => ({
  file: `server/assets/pictures/${name}.jpg`,
  markup: `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}">
    ${room(scene, index + 1)}${arrange(scene.things)}<rect width="${size}" height="${size}" fill="url(#edge)"/></svg>
    <script>(${settle})()</script>`,
  width: size,
  height: size,
  quality: 80,
}))
