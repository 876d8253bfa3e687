/*
 * Turns a table of captions, emoji and motions into markup for looping stickers, and writes the
 * list by which they are found. For each sticker, frame is called at twelve moments of the loop;
 * it asks a motion for the figure's pose and swarm for the small things around it. The results are
 * plain records of a file path, markup and measures, as are those for the still emoji and faces.
 * Loading the module only builds these records; the disk is touched when writeCatalogue is called.
 * The keys of the table tie the two together, since both the picture's path and its address in the
 * list come from them.
 */
import { writeFileSync } from 'node:fs'
import { emojilist } from '../../contract/emojis'
import { emoji } from './emoji'
import { fontFor } from './lettering'

/**
 * Pixels of the finished sticker. Frames are laid out in 180 units, so all distances below shrink
 * to 8/9 on the way.
 */
const side = 160
const frames = 12

/**
 * Offsets are in the 180 units of a frame, with negative y upwards, turn is in degrees and wide
 * and high are factors. What a motion leaves out counts as 0 or, for the factors, as 1.
 */
interface Pose {
  x?: number
  y?: number
  turn?: number
  wide?: number
  high?: number
}

/**
 * Swings between -1 and 1. The phase is a share of one swing, so 0.25 starts at the top. The
 * number of swings must be whole for the end of the loop to meet its start.
 */
const wave = (t: number, times = 1, phase = 0) => Math.sin((t * times + phase) * 2 * Math.PI)

/** How a figure stands on its foot at a moment of its loop, which runs from 0 to 1. */
const motions = {
  bounce(t) {
    // Two jumps per loop, with the foot on the ground at 0 and 0.5.
    const jump = Math.abs(wave(t))
    // Above zero only close to the ground. On touching it is 0.35, which makes the figure 1.175
    // wide and 0.79 high, a squash that is gone once the jump passes 0.35.
    const landing = Math.max(0, 0.35 - jump)
    return { y: -26 * jump, wide: 1 + landing * 0.5, high: 1 - landing * 0.6 }
  },
  // The quarter phase puts the highest point halfway between the sides, and the landings at t 0.25
  // and 0.75, where x is 13 and -13.
  hop: (t) => ({ x: 13 * wave(t), y: -18 * Math.abs(wave(t, 1, 0.25)), turn: 12 * wave(t) }),
  swing: (t) => ({ turn: 15 * wave(t) }),
  wag: (t) => ({ turn: 14 * wave(t, 2) }),
  shake: (t) => ({ x: 7 * wave(t, 3), turn: 4 * wave(t, 3, 0.2) }),
  // The two rates differ so that the shiver does not run along one line. The y stays between -4
  // and 0, never below the ground.
  tremble: (t) => ({ x: 3 * wave(t, 5), y: -2 + 2 * wave(t, 4) }),
  // Width and height move against each other, as if the body kept its volume: 1.06 wide goes with
  // 0.86 high.
  nod: (t) => ({ turn: 3 * wave(t), wide: 1 + 0.06 * wave(t, 2), high: 0.95 - 0.09 * wave(t, 2) }),
  pulse: (t) => ({ y: -4 - 5 * wave(t), wide: 1 + 0.1 * wave(t), high: 1 + 0.1 * wave(t) }),
  beat(t) {
    // Two beats with rests between them, the second at 0.6 of the first, like a heart. At full
    // strength the figure is 1.17 times as large and 6 lower, which offsets part of its growth
    // upwards from the foot.
    const beat = Math.max(0, wave(t, 2)) * (t < 0.5 ? 1 : 0.6)
    return { y: 6 * beat, wide: 1 + 0.17 * beat, high: 1 + 0.17 * beat }
  },
  jelly: (t) => ({ wide: 1 + 0.12 * wave(t, 2), high: 0.95 - 0.12 * wave(t, 2) }),
  float: (t) => ({ x: 8 * wave(t), y: -8 - 8 * wave(t, 1, 0.25), turn: 6 * wave(t, 1, 0.1) }),
  breathe: (t) => ({ wide: 1 + 0.04 * wave(t), high: 0.97 + 0.06 * wave(t), turn: 6 }),
  // Crosses from right to left, from x 100 to about -83 in the last frame. This and launch are the
  // two motions that do not end where they began, so their loops start again with a jump.
  dash: (t) => ({ x: 100 - 200 * t, y: -9 * Math.abs(wave(t, 2)), turn: 7 * wave(t, 2) }),
  // Shakes on the ground for frames 0 to 5, then rises faster and faster. In the last frame, t is
  // 11/12 and y about -163, which takes the foot above the upper edge.
  launch: (t) => ({ x: t < 0.45 ? 3 * wave(t, 9) : 0, y: 220 * (t < 0.45 ? 0 : -((t - 0.45) ** 2) * 3.4) }),
  roll: (t) => ({ x: 16 * wave(t), turn: 26 * wave(t) }),
  // Leans over and back in the first half of the loop and rests in the second.
  lean: (t) => ({ x: 8 * Math.max(0, wave(t)), turn: 12 * Math.max(0, wave(t)) }),
} satisfies Record<string, (t: number) => Pose>

/** How small things move around a figure, from where each of them starts in its loop. */
const swarms = {
  // The size is zero at both ends of the loop, so the leap from the top back to the bottom is not
  // seen.
  rise: (t, place) => ({ x: place * 150 + 8 * wave(t), y: 130 - 120 * t, grown: Math.sin(t * Math.PI) }),
  // Full size until t is 0.8, then shrinking to nothing at the end, which hides the return to the
  // top.
  fall: (t, place) => ({ x: place * 160, y: 150 * t - 15, grown: Math.min(1, 5 - 5 * t) }),
  // Keeps the middle free for the figure: places below 0.5 go to the left edge, the others to the
  // right. The remainder only scatters the heights; place 0.23 gives about 108 and 0.41 about 83.
  // Each spark is gone for half of the loop.
  twinkle: (t, place) => ({
    x: place < 0.5 ? 6 + place * 40 : 110 + place * 50,
    y: 18 + ((place * 391) % 95),
    grown: Math.max(0, wave(t)),
  }),
} satisfies Record<string, (t: number, place: number) => { x: number; y: number; grown: number }>

/**
 * A place in the list gives each value its meaning, so a sticker with words but nothing around it
 * needs undefined in between. The type checks the first word of around, but not the emoji after
 * the space.
 */
type Sticker = [
  caption: string,
  figure: string,
  motion: keyof typeof motions,
  around?: `${keyof typeof swarms} ${string}`,
  /** What else it is found by. */
  words?: string,
]

/**
 * The key becomes the file name, so renaming one changes its address. The order matters too: it
 * picks the ink and the place in the written list, so an entry put in the middle recolours those
 * after it.
 */
const stickers: Record<string, Sticker> = {
  hello: ['你好呀', 'waving-hand', 'wag', 'twinkle sparkles', '打招呼 嗨'],
  'good-morning': ['早上好', 'sun-with-face', 'roll', 'twinkle sparkles', '早安'],
  'good-night': ['晚安', 'last-quarter-moon-face', 'float', 'twinkle star', '睡觉'],
  bye: ['拜拜', 'dog-face', 'wag', undefined, '再见'],
  'here-i-come': ['我来啦', 'rabbit-face', 'hop', undefined, '来了'],
  'are-you-there': ['在吗', 'face-with-peeking-eye', 'lean', undefined, '有人吗'],
  'long-time': ['好久不见', 'hugging-face', 'pulse', undefined, '抱抱'],
  welcome: ['欢迎欢迎', 'clapping-hands', 'beat', 'fall cherry-blossom', '鼓掌 新人'],
  haha: ['哈哈哈', 'grinning-squinting-face', 'bounce', undefined, '大笑 开心'],
  'laughing-tears': ['笑死我了', 'rolling-on-the-floor-laughing', 'roll', undefined, '大笑 哈哈'],
  giggle: ['偷偷笑', 'face-with-hand-over-mouth', 'tremble', undefined, '嘻嘻'],
  hehe: ['嘿嘿', 'smirking-face', 'swing', undefined, '坏笑'],
  yay: ['好耶', 'partying-face', 'hop', 'rise balloon', '庆祝 开心'],
  confetti: ['撒花', 'party-popper', 'wag', 'fall cherry-blossom', '庆祝 恭喜'],
  happy: ['超开心', 'grinning-face-with-smiling-eyes', 'jelly', 'twinkle sparkles', '高兴'],
  'love-you': ['爱你哟', 'smiling-face-with-hearts', 'pulse', 'rise red-heart', '喜欢 爱心'],
  mua: ['么么哒', 'face-blowing-a-kiss', 'lean', 'rise red-heart', '亲亲 飞吻'],
  'finger-heart': ['比心', 'heart-hands', 'beat', 'rise pink-heart', '爱你 爱心'],
  heartbeat: ['心动了', 'beating-heart', 'beat', 'twinkle sparkles', '喜欢 爱心'],
  'miss-you': ['想你了', 'pleading-face', 'swing', 'rise red-heart', '想念'],
  hug: ['抱抱', 'teddy-bear', 'jelly', 'rise red-heart', '安慰'],
  'like-you': ['喜欢你', 'smiling-face-with-heart-eyes', 'bounce', 'rise red-heart', '爱心 花痴'],
  'rose-for-you': ['送你花花', 'rose', 'swing', 'twinkle sparkles', '玫瑰 爱你'],
  kiss: ['亲一个', 'kiss-mark', 'beat', undefined, '亲亲'],
  cute: ['卖个萌', 'cat-face', 'swing', 'twinkle sparkles', '可爱 猫'],
  shy: ['害羞', 'see-no-evil-monkey', 'tremble', undefined, '捂脸'],
  blush: ['脸红了', 'flushed-face', 'breathe', undefined, '害羞'],
  'thumbs-up': ['给你点赞', 'thumbs-up', 'bounce', 'twinkle sparkles', '棒 厉害'],
  'triple-six': ['666', 'call-me-hand', 'wag', undefined, '厉害 牛'],
  great: ['太棒了', 'star-struck', 'pulse', 'twinkle glowing-star', '厉害 崇拜'],
  ox: ['牛啊', 'cow-face', 'nod', undefined, '厉害'],
  'full-marks': ['满分', 'hundred-points', 'beat', undefined, '厉害 棒'],
  ok: ['好的', 'ok-hand', 'nod', undefined, '没问题 可以'],
  'got-it': ['收到', 'saluting-face', 'nod', undefined, '好的 明白'],
  deal: ['一言为定', 'handshake', 'wag', undefined, '合作 说好了'],
  no: ['不要嘛', 'bear', 'shake', undefined, '拒绝 不行'],
  thinking: ['让我想想', 'thinking-face', 'swing', 'twinkle red-question-mark', '思考'],
  what: ['什么情况', 'face-with-raised-eyebrow', 'lean', 'rise red-question-mark', '疑问 啊'],
  shocked: ['惊呆了', 'exploding-head', 'shake', undefined, '震惊'],
  scared: ['吓死宝宝了', 'face-screaming-in-fear', 'tremble', undefined, '害怕'],
  speechless: ['无语', 'expressionless-face', 'breathe', undefined, '尴尬'],
  'eye-roll': ['白眼', 'face-with-rolling-eyes', 'roll', undefined, '无语'],
  awkward: ['好尴尬', 'grimacing-face', 'tremble', 'fall sweat-droplets', '冷汗'],
  hmph: ['哼', 'face-with-steam-from-nose', 'nod', undefined, '生气'],
  angry: ['气死我了', 'pouting-face', 'tremble', 'rise fire', '生气 发怒'],
  punch: ['打你哦', 'boxing-glove', 'lean', 'twinkle collision', '生气'],
  crying: ['呜呜呜', 'loudly-crying-face', 'shake', 'fall droplet', '大哭 难过'],
  wronged: ['委屈', 'face-holding-back-tears', 'breathe', 'fall droplet', '难过 哭'],
  'broken-heart': ['心碎了', 'broken-heart', 'swing', 'fall broken-heart', '难过 分手'],
  sorry: ['对不起', 'hamster', 'nod', undefined, '抱歉 我错了'],
  please: ['拜托拜托', 'folded-hands', 'nod', 'twinkle sparkles', '求求你'],
  thanks: ['谢谢你', 'bouquet', 'swing', 'rise pink-heart', '感谢'],
  'thank-you-boss': ['谢谢老板', 'money-mouth-face', 'bounce', 'fall coin', '感谢 大气'],
  tired: ['好累啊', 'weary-face', 'breathe', undefined, '辛苦'],
  sleepy: ['困了', 'yawning-face', 'breathe', 'rise zzz', '哈欠 睡觉'],
  sleeping: ['睡着了', 'sleeping-face', 'breathe', 'rise zzz', '睡觉 晚安'],
  hungry: ['饿了', 'drooling-face', 'jelly', undefined, '吃饭 馋'],
  eating: ['干饭啦', 'steaming-bowl', 'bounce', undefined, '吃饭 饿'],
  hotpot: ['吃火锅', 'shallow-pan-of-food', 'tremble', 'rise hot-pepper', '吃饭 约饭'],
  melon: ['吃瓜', 'watermelon', 'roll', undefined, '看热闹'],
  'milk-tea': ['喝奶茶', 'bubble-tea', 'wag', undefined, '下午茶'],
  coffee: ['来杯咖啡', 'hot-beverage', 'swing', undefined, '下午茶 提神'],
  cheers: ['干杯', 'clinking-beer-mugs', 'beat', 'rise bubbles', '喝酒 庆祝'],
  birthday: ['生日快乐', 'birthday-cake', 'jelly', 'rise balloon', '蛋糕 庆祝'],
  gift: ['送你礼物', 'wrapped-gift', 'shake', 'twinkle sparkles', '惊喜'],
  'red-packet': ['恭喜发财', 'red-envelope', 'bounce', 'fall coin', '红包 新年'],
  rich: ['发财啦', 'money-bag', 'jelly', 'fall coin', '有钱 暴富'],
  'new-year': ['新年快乐', 'firecracker', 'wag', 'twinkle collision', '过年 春节'],
  festival: ['节日快乐', 'red-paper-lantern', 'swing', 'fall cherry-blossom', '过节 灯笼'],
  'come-on': ['加油', 'flexed-biceps', 'beat', 'rise fire', '努力'],
  charge: ['冲鸭', 'duck', 'dash', undefined, '加油 冲呀'],
  'take-off': ['起飞', 'rocket', 'launch', undefined, '火箭 冲'],
  winner: ['赢啦', 'trophy', 'bounce', 'fall glowing-star', '冠军 胜利'],
  gaming: ['开黑吗', 'video-game', 'wag', undefined, '游戏 上号'],
  singing: ['唱首歌吧', 'microphone', 'swing', 'rise musical-note', '音乐 麦克风'],
  dancing: ['一起嗨', 'mirror-ball', 'wag', 'twinkle sparkles', '跳舞 蹦迪'],
  listening: ['听歌中', 'headphone', 'nod', 'rise musical-note', '音乐'],
  woof: ['汪汪', 'poodle', 'hop', undefined, '狗'],
  oink: ['猪猪本猪', 'pig-face', 'jelly', undefined, '可爱'],
  panda: ['国宝驾到', 'panda', 'roll', undefined, '熊猫 可爱'],
  chick: ['小鸡出壳', 'hatching-chick', 'hop', undefined, '可爱'],
  penguin: ['摇摇摆摆', 'penguin', 'swing', 'fall snowflake', '企鹅 可爱'],
  fairy: ['仙女下凡', 'unicorn', 'float', 'twinkle sparkles', '独角兽 可爱'],
  floating: ['我飘了', 'ghost', 'float', undefined, '幽灵 得意'],
  clown: ['小丑竟是我', 'clown-face', 'swing', undefined, '自嘲'],
  robot: ['已读乱回', 'robot', 'wag', undefined, '机器人'],
  cool: ['就是这么酷', 'smiling-face-with-sunglasses', 'lean', 'twinkle sparkles', '墨镜 得意'],
  secret: ['嘘', 'shushing-face', 'nod', undefined, '秘密 安静'],
  wait: ['等一下', 'hourglass-not-done', 'roll', undefined, '稍等 马上'],
  'off-work': ['下班啦', 'bus', 'dash', undefined, '回家 周末'],
  weekend: ['周末啦', 'beach-with-umbrella', 'swing', 'twinkle sun', '放假 度假'],
  raining: ['下雨了', 'umbrella', 'swing', 'fall droplet', '天气 带伞'],
  cold: ['冻死我了', 'cold-face', 'tremble', 'fall snowflake', '冷 天气'],
  hot: ['热化了', 'melting-face', 'jelly', 'twinkle sun', '热 天气'],
}

/**
 * Handed out in turn by position in the table; the seventh sticker gets the first ink again.
 */
const inks = ['#ff3f6c', '#5b5fef', '#ff8a00', '#12a56b', '#c441e0', '#0b8fe0']

/** Small things: six places from left to right, each at its own moment of the loop. */
function swarm(around: string, t: number) {
  const [kind, thing] = around.split(' ') as [keyof typeof swarms, string]
  return [0.05, 0.23, 0.41, 0.59, 0.77, 0.95].map((place, number) => {
    // The six starts are 0, 5/6, 4/6, 3/6, 2/6 and 1/6 of the loop, each used once, so the things
    // never move in step. The remainder by 1 wraps late starters round to the beginning.
    const { x, y, grown } = swarms[kind]((t + ((number * 5) % 6) / 6) % 1, place)
    const size = Math.round(34 * grown)
    // Leaves out things that are too small to see, among them those of size zero. Taking off half
    // the size keeps the middle of the others in place while they grow.
    return size < 4
      ? ''
      : `<g transform="translate(${x + 12 - size / 2} ${y - size / 2})">${emoji(thing, size)}</g>`
  })
}

function frame([caption, figure, motion, around]: Sticker, ink: string, t: number) {
  // The type is widened to Pose because each motion returns only some of the fields, and the
  // defaults need all of them to be known.
  const { x = 0, y = 0, turn = 0, wide = 1, high = 1 }: Pose = motions[motion](t)
  // Keeps long captions inside the picture: four characters get the full 40, five get 33.6 and six
  // get 28.
  const letters = Math.min(40, 168 / caption.length)
  // Transforms apply from right to left: the point near the middle of the drawing's lower edge
  // goes to the origin, then comes the stretch, the turn and the move to its place. In this order
  // figures squash and tilt about the foot, not the corner. The swarm is painted first and stays
  // behind, the caption last and on top.
  return `<svg width="${side}" height="${side}" viewBox="0 0 180 180">
    ${around ? swarm(around, t).join('') : ''}
    <g transform="translate(${90 + x} ${134 + y}) rotate(${turn}) scale(${wide} ${high}) translate(-55 -108)">${emoji(figure, 110)}</g>
    <text x="90" y="${168 - Math.abs(3 * wave(t))}" text-anchor="middle" font-size="${letters}" fill="${ink}"
      stroke="#fff" stroke-width="7" stroke-linejoin="round" paint-order="stroke">${caption}</text>
  </svg>`
}

const folder = 'server/assets/play'

/**
 * The markup holds one style and then all twelve frames one after another, while width and height
 * are those of a single frame. The moments stop at 11/12, since 1 would show the first frame of
 * most loops twice.
 */
export const movingStickers = Object.entries(stickers).map(([name, sticker], number) => ({
  file: `${folder}/gifs/${name}.webp`,
  markup: `<style>${fontFor(sticker[0])} text { font-family: 'ZCOOL KuaiLe' }</style>${Array.from(
    { length: frames },
    (_, at) => frame(sticker, inks[number % inks.length]!, at / frames),
  ).join('')}`,
  width: side,
  height: side,
  frames,
  quality: 60,
}))

/** The emoji that texts can hold. */
export const emojiSet = emojilist.map(({ url }) => ({
  file: `${folder}/emojis/fluent/${url}`,
  markup: emoji(url.replace('.webp', ''), 80),
  width: 80,
  height: 80,
}))

/** What buyers make of a mentor's service, and how a stranger's card may feel. Not every phone draws these by itself. */
export const faces = [
  'star-struck',
  'neutral-face',
  'knocked-out-face',
  'smiling-face-with-smiling-eyes',
  'pleading-face',
  'grinning-squinting-face',
].map((name) => ({
  file: `app/static/faces/${name}.webp`,
  markup: emoji(name, 80),
  width: 80,
  height: 80,
}))

/** Writes the list by which stickers are found. It also names some that stand still. */
export function writeCatalogue() {
  // The slice drops the first and last character of alt, so only what lies between them can be
  // searched.
  const still = emojilist.slice(0, 6).map(({ alt, url }) => ({
    name: `${alt.slice(1, -1)} png`,
    url: `emojis/fluent/${url}`,
  }))
  const moving = Object.entries(stickers).map(([name, [caption, , , , words]]) => ({
    name: `${caption} ${words} gif`,
    url: `gifs/${name}.webp`,
  }))
  // Puts the six still ones after the first 40 moving ones, then the rest. The path is taken from
  // this module and not from the working directory. An earlier list is overwritten, and the folder
  // must exist or the write throws.
  writeFileSync(
    new URL(`../../${folder}/gifs.json`, import.meta.url),
    JSON.stringify({ data: [...moving.slice(0, 40), ...still, ...moving.slice(40)] }, null, 1) + '\n',
  )
}
