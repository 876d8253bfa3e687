/*
 * Draws small pictures as SVG strings and lists them with the file and size each is meant for. The
 * helpers `badge`, `pale`, `good`, `wave` and `tile` return finished markup, which the `pictures`
 * table pairs with a width and sometimes a height. `marks` turns that table into `Picture` entries
 * and adds one moving picture at the end. Everything is drawn while the module loads, so `svg`,
 * the colour pairs, `wave` and `pin` have to be defined above the table that uses them.
 */
import { emoji, icon } from './emoji'
import { at, coin } from './shapes'
import type { Picture } from './studio'

/** The small pictures that pages name by a fixed address on the app server. */

const svg = (size: number, body: string, height = size) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${height}">${body}</svg>`

/** A white icon on a coloured disc, or on a rounded square. */
function badge(size: number, [light, deep]: [string, string], drawing: string, roundness = 0.5, share = 0.6) {
  // The drawing is written as set and name with one slash between them: `mingcute/award-fill`
  // gives `mingcute` and `award-fill`. The cast silences the type checker, so a drawing without a
  // slash would pass an undefined name on to `icon`.
  const [set, name] = drawing.split('/') as [string, string]
  // Half of what the icon leaves free, which centres it. With size 60 and share 0.6 the icon is 36
  // wide and starts at 12, leaving 12 on the far side too.
  const inset = (size * (1 - share)) / 2
  return svg(
    size,
    `<defs><linearGradient id="disc" x2="0.6" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${deep}"/></linearGradient></defs>
    <rect width="${size}" height="${size}" rx="${size * roundness}" fill="url(#disc)"/>${at(inset, inset, icon(set, name, size * share))}`,
  )
}

/**
 * Colour pairs run from light to deep, and the gradient starts with the light one at the upper
 * left. The tuple type is needed because a plain array literal would be inferred as `string[]`,
 * which `badge` does not accept.
 */
const blue: [string, string] = ['#7d9bff', '#4f6df5']
const green: [string, string] = ['#4fd66f', '#12b447']
const gold: [string, string] = ['#ffdc7a', '#f5a623']

/** Pictures without colour, for what is yet to come. */
const pale = (size: number, drawing: string) =>
  svg(size, `<g style="filter:grayscale(1) opacity(.55)">${drawing}</g>`)

/** An item of the star shop: a thing before a soft ground. */
function good([light, deep]: [string, string], thing: string) {
  // The size is fixed at 160, so entries in the table must say 160 as well. The thing is 96 wide
  // and starts at 32, which leaves 32 on the other side: 32 + 96 + 32 = 160.
  return svg(
    160,
    `<defs><linearGradient id="good" x2="1" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${deep}"/></linearGradient></defs>
    <rect width="160" height="160" rx="36" fill="url(#good)"/><circle cx="130" cy="26" r="46" fill="#fff" opacity=".22"/>${at(32, 32, emoji(thing, 96))}`,
  )
}

/** The bars of a voice clip, as tall as its loudness; several moments stand one below the other. */
const wave = (...moments: number[][]) =>
  svg(
    48,
    moments
      .flatMap((heights, moment) =>
        heights.map(
          (tall, bar) =>
            `<rect x="${6 + bar * 10}" y="${24 + moment * 48 - tall / 2}" width="5" height="${tall}" rx="2.5" fill="#fff"/>`,
        ),
      )
      .join(''),
    48 * moments.length,
  )

/**
 * Ten moments of four bars. Heights swing 13 around 22, so they stay between 9 and 35 and fit a
 * frame of 48. The moments cover exactly one turn of the sine: an eleventh would equal the first,
 * so the loop closes without a jump. The delays make the bars rise one after another; at moment 0
 * they are about 22, 12, 11 and 25 tall. Changing the length of 10 means changing the divisor too.
 */
const speaking = Array.from({ length: 10 }, (_, moment) =>
  [0, 0.9, 2.1, 3.4].map((delay) => 22 + 13 * Math.sin((moment / 10) * 2 * Math.PI - delay)),
)

/**
 * The outline mirrors around x = 45 and its tip at y = 81 rests on the shadow, centred at y = 82.
 * The heart is 32 wide and starts at 29, so its middle is also at 45. It is drawn as the module
 * loads, hence its place below `svg`.
 */
const pin = svg(
  90,
  `<defs><linearGradient id="pin" x2="0.4" y2="1"><stop stop-color="#8b8fff"/><stop offset="1" stop-color="#5b5fef"/></linearGradient></defs>
  <ellipse cx="45" cy="82" rx="16" ry="5" opacity=".25"/><path fill="url(#pin)" stroke="#fff" stroke-width="4" d="M45 5C26 5 13 19 13 36 13 56 33 68 45 81 57 68 77 56 77 36 77 19 64 5 45 5z"/>
  ${at(29, 20, icon('mingcute', 'heart-fill', 32))}`,
)

/** A tile of the home page: its captions stand at the top left. */
function tile(width: number, height: number, [light, deep]: [string, string], thing: string, size: number) {
  // The thing sits at the lower right, 0.06 of its size from the side and 0.08 from the bottom. In
  // a tile of 360 by 420 with size 250 it starts at 95, 150, which leaves 15 at the right, 20
  // below and the top 150 for captions. The shadow is centred under it, at 220, 400, and must be
  // drawn first so that the thing covers its upper half. A larger size takes room from the
  // captions, and beyond about 0.94 of the width the left side is cut off.
  return svg(
    width,
    `<defs><linearGradient id="tile" x2="1" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${deep}"/></linearGradient>
    <filter id="shade" x="-50%" y="-50%" width="200%" height="200%"><feGaussianBlur stdDeviation="10"/></filter></defs>
    <rect width="${width}" height="${height}" fill="url(#tile)"/>
    <g fill="#fff" opacity=".14"><circle cx="${width * 0.95}" cy="${height * 0.1}" r="${width * 0.28}"/><circle cx="${width * 0.1}" cy="${height * 1.02}" r="${width * 0.36}"/></g>
    <ellipse cx="${width - size * 0.56}" cy="${height - size * 0.08}" rx="${size * 0.36}" ry="${size * 0.06}" fill="#1a1040" opacity=".35" filter="url(#shade)"/>
    ${at(width - size * 1.06, height - size * 1.08, emoji(thing, size))}`,
    height,
  )
}

/** The first size is the width; a second one the height where it differs. */
const pictures: Record<string, [markup: string, width: number, height?: number]> = {
  'play/mentor.png': [badge(80, gold, 'mingcute/award-fill'), 80],
  'play/real_name_authentication.png': [badge(60, blue, 'mingcute/idcard-fill'), 60],
  'play/mobile_phone_authentication.png': [badge(60, green, 'mingcute/cellphone-fill'), 60],
  'play/icon_margin.png': [badge(60, gold, 'mingcute/safe-shield-2-fill'), 60],

  'play/marker.png': [pin, 90],
  'play/1-1.png': [svg(120, emoji('glowing-star', 120)), 120],
  'play/gift-empty.png': [svg(96, emoji('wrapped-gift', 96)), 96],
  'play/hehuoren60.png': [badge(120, ['#ff9d7a', '#ff5f6d'], 'ri/shake-hands-fill'), 120],
  'play/red-envelope.png': [svg(120, emoji('red-envelope', 120)), 120],
  'play/red-envelope-open.png': [
    svg(120, `${coin(60, 26, 52)}${at(0, 18, emoji('red-envelope', 102))}`),
    120,
  ],
  'play/red-envelope-ago.png': [
    svg(120, `<g style="filter:grayscale(.75) brightness(1.25)">${emoji('red-envelope', 120)}</g>`),
    120,
  ],
  'play/play-audio.png': [wave([12, 24, 34, 18]), 48],
  'play/pk-img.png': [
    svg(
      200,
      `<defs><linearGradient id="p" y2="1" x2="0"><stop stop-color="#9cc2ff"/><stop offset="1" stop-color="#3f6df5"/></linearGradient><linearGradient id="k" y2="1" x2="0"><stop stop-color="#ffb0b8"/><stop offset="1" stop-color="#f5384b"/></linearGradient></defs>
      <g font-family="Liberation Sans" font-weight="700" font-style="italic" font-size="128" stroke="#fff" stroke-width="8" paint-order="stroke" stroke-linejoin="round"><text x="14" y="118" fill="url(#p)">P</text><text x="92" y="132" fill="url(#k)">K</text></g>
      <path fill="#ffcf5c" stroke="#fff" stroke-width="4" d="m108 8-30 66h22L84 142l46-78h-24l22-56z"/>`,
      150,
    ),
    200,
    150,
  ],

  // Stars are earned, coins are bought.
  'avatarframe/currency/40/xing40.png': [svg(80, emoji('star', 80)), 80],
  'avatarframe/currency/40/xingbi40.png': [svg(80, coin(40, 40, 80)), 80],
  'avatarframe/currency/40/xingbi-ok40.png': [svg(80, coin(40, 40, 80)), 80],
  'avatarframe/currency/60/pentacle40.png': [svg(120, coin(60, 60, 120)), 120],

  'stars/star.png': [svg(96, emoji('glowing-star', 96)), 96],
  'stars/star-pale.png': [pale(96, emoji('glowing-star', 96)), 96],
  'stars/coupon.png': [svg(96, emoji('wrapped-gift', 96)), 96],
  'stars/coupon-pale.png': [pale(96, emoji('wrapped-gift', 96)), 96],

  'shop/gift-card.png': [good(['#ffe1e8', '#ffb3c6'], 'ticket'), 160],
  'shop/name-card.png': [good(['#e3e6ff', '#b9c0ff'], 'identification-card'), 160],
  'shop/rocket-card.png': [good(['#ddf1ff', '#a9d8ff'], 'rocket'), 160],
  'shop/room-card.png': [good(['#fff0d2', '#ffd48a'], 'pushpin'), 160],
  'shop/frame.png': [good(['#e9deff', '#c3a8ff'], 'ringed-planet'), 160],
  'shop/bubble.png': [good(['#ffe6d6', '#ffba94'], 'speech-balloon'), 160],
  'shop/comet.png': [good(['#d9ddff', '#98a2f5'], 'comet'), 160],
  'shop/horn.png': [good(['#ffe8cc', '#ffc27a'], 'loudspeaker'), 160],
  'shop/dice.png': [good(['#d8f5e6', '#97dfbd'], 'game-die'), 160],
  'shop/bottle.png': [good(['#d6f3fb', '#93d7ee'], 'crystal-ball'), 160],

  'play/share/icon_weixin.png': [badge(120, green, 'ri/wechat-fill'), 120],
  'play/share/icon_pengyouquan.png': [badge(120, ['#7be0a0', '#20b85a'], 'mingcute/moment-fill'), 120],
  'play/share/icon_qq.png': [badge(120, ['#6cc4ff', '#1e96f5'], 'ri/qq-fill'), 120],
  'play/share/icon_QQkongjian.png': [badge(120, ['#ffdf6b', '#fbb11a'], 'ri/star-fill'), 120],
  'play/share/icon_weibo.png': [badge(120, ['#ff8a7a', '#e6162d'], 'ri/weibo-fill'), 120],
  'play/share/ic_xiaochengxu.png': [badge(120, ['#a99bff', '#6a5cf0'], 'ri/mini-program-fill'), 120],
  'play/share/icon_more.png': [badge(120, ['#c3c7d6', '#9297ab'], 'mingcute/more-1-fill'), 120],

  'shop/static/share_wechat.png': [badge(120, green, 'ri/wechat-fill'), 120],
  'shop/static/share_moment.png': [badge(120, ['#7be0a0', '#20b85a'], 'mingcute/moment-fill'), 120],
  'shop/static/share_qq.png': [badge(120, ['#6cc4ff', '#1e96f5'], 'ri/qq-fill'), 120],
  'shop/static/share_qqzone.png': [badge(120, ['#ffdf6b', '#fbb11a'], 'ri/star-fill'), 120],

  'play/index/ban1-n.png': [tile(360, 420, ['#8f7bff', '#5b5fef'], 'studio-microphone', 250), 360, 420],
  'play/index/ban2-n.png': [tile(360, 206, ['#ff9dbd', '#ff6f8f'], 'love-letter', 130), 360, 206],
  'play/index/ban3-n.png': [tile(360, 206, ['#6fc3ff', '#3f86f5'], 'headphone', 130), 360, 206],
  'play/index/ban4-n.png': [tile(180, 200, ['#7fe0c0', '#2fb795'], 'framed-picture', 112), 180, 200],
  'play/index/ban5-n.png': [tile(180, 200, ['#7d86ff', '#3f3fb5'], 'glowing-star', 112), 180, 200],
  'play/index/ban6-n.png': [tile(180, 200, ['#ffcf6b', '#ff9a3d'], 'joystick', 112), 180, 200],
  'play/index/ban8.png': [tile(180, 200, ['#8fd46a', '#43a84c'], 'world-map', 112), 180, 200],
  'play/index/1.png': [tile(360, 420, ['#ff9dbd', '#f2609a'], 'revolving-hearts', 240), 360, 420],
  'play/index/2.png': [tile(360, 206, ['#ffc46b', '#ff8a4a'], 'sun-with-face', 130), 360, 206],
  'play/index/3.png': [tile(360, 206, ['#8f9bff', '#5b5fef'], 'love-letter', 130), 360, 206],
  'play/index/4.png': [tile(180, 200, ['#7fe0c0', '#2fb795'], 'guitar', 112), 180, 200],
  'play/index/5.png': [tile(180, 200, ['#8f7bff', '#5b3fd0'], 'trophy', 112), 180, 200],
  'play/index/6.png': [tile(180, 200, ['#6fc3ff', '#3f86f5'], 'video-game', 112), 180, 200],
  'play/index/7.png': [tile(180, 200, ['#ff9d8a', '#f5605a'], 'clapper-board', 104), 180, 200],

  'pcimg/ad-images1.jpg': [tile(1000, 420, ['#8f7bff', '#ff8fb8'], 'crown', 330), 1000, 420],
  'pcimg/ad-images2.jpg': [tile(1000, 420, ['#4fa8ff', '#6f7bff'], 'video-game', 330), 1000, 420],
  'pcimg/ad-images3.jpg': [tile(1000, 420, ['#ffb45c', '#ff6f7d'], 'wrapped-gift', 330), 1000, 420],
  'pcimg/ad-images4.jpg': [tile(1000, 420, ['#3fc7a8', '#3f8fe0'], 'trophy', 330), 1000, 420],
}

/**
 * A missing height falls back to the width, so square pictures name one number. The sizes here are
 * separate from those inside the markup, and the two have to be changed together. The moving
 * picture differs on purpose: its markup is a strip 480 tall, ten moments of 48, while `height`
 * gives a single frame and `frames` the number of them.
 */
export const marks: Picture[] = [
  ...Object.entries(pictures).map(([file, [markup, width, height = width]]) => ({
    file: `server/assets/${file}`,
    markup,
    width,
    height,
  })),
  {
    file: 'server/assets/play/play1.gif',
    markup: wave(...speaking),
    width: 48,
    height: 48,
    frames: speaking.length,
  },
]
