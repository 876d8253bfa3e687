import { readFileSync } from 'node:fs'
import { banner, ground, shade, sharpness } from './banner'
import { headline, lettered, line } from './lettering'
import { at, coin, purse, rays, stops, svg, thing, twinkle } from './shapes'
import type { Picture } from './studio'

/** The task market: banners, entries, the weekly ranking and the poster of the invite page. */

const earning = banner(
  ['#ffb02e', '#ff7a2f', '#ff5538'],
  ['做任务 赚星币', '动动手指 天天有收获'],
  '#d6401c',
  `${thing('clipboard', 500, 146, 196, -6)}${thing('check-box-with-check', 588, 196, 84, 8)}
  ${coin(424, 60, 44, -14)}${coin(626, 72, 70, 12)}${coin(404, 214, 42)}${coin(654, 158, 34)}
  ${twinkle(440, 44, 12)}${twinkle(574, 34, 9)}${twinkle(664, 118, 9)}`,
)

const publishing = banner(
  ['#6f8bff', '#6a5cf0', '#8f4fe0'],
  ['发任务 找帮手', '一声招呼 众人帮忙'],
  '#4a2fc0',
  `${thing('megaphone', 520, 142, 200, -8)}${thing('raising-hands', 640, 206, 76, 8)}${thing('speech-balloon', 646, 132, 56, 8)}${thing('high-voltage', 622, 66, 54, 12)}
  ${twinkle(470, 40, 10)}${twinkle(580, 34, 12, '#ffe08a')}${twinkle(404, 196, 10, '#ffe08a')}`,
)

/** The four entries below the banners. */
function entry(
  [width, height]: [number, number],
  colours: string[],
  [title, below]: [string, string],
  things: string,
  sun: [number, number],
) {
  return svg(
    width,
    height,
    `${ground(width, height, colours, sun)}${things}
    ${headline(20, 50, 34, title)}${line(20, 82, 21, below, '#fff', 'opacity=".9"')}`,
    sharpness,
  )
}

const entries = {
  'task-daily': entry(
    [226, 370],
    ['#ffc04a', '#ff8a2f'],
    ['天天任务', '轻松赚星币'],
    `<ellipse cx="116" cy="344" rx="80" ry="10" fill="#7a2c00" opacity=".4" filter="url(#shade)"/>
    ${purse(112, 252, 176)}${coin(44, 148, 46, -12)}${coin(186, 136, 56, 10)}${coin(196, 318, 50)}${coin(34, 326, 38)}${twinkle(112, 132, 11)}${twinkle(206, 206, 8)}`,
    [112, 240],
  ),
  'task-ranking': entry(
    [454, 180],
    ['#ff7a5c', '#f5384b'],
    ['周排名榜单', '看看谁是任务达人'],
    `<ellipse cx="362" cy="166" rx="70" ry="8" fill="#6a0014" opacity=".45" filter="url(#shade)"/>
    ${thing('trophy', 362, 94, 140)}${thing('1st-place-medal', 274, 128, 64, -10)}${thing('crown', 424, 40, 46, 18)}${twinkle(296, 46, 10, '#ffe08a')}${twinkle(432, 108, 8, '#ffe08a')}`,
    [362, 94],
  ),
  'task-invite': entry(
    [222, 180],
    ['#b07bff', '#7a4fe8'],
    ['邀请好友', '一起拿奖励'],
    `${thing('red-envelope', 168, 126, 84, 10)}${thing('love-letter', 92, 140, 56, -10)}${coin(204, 76, 28)}${twinkle(130, 98, 7)}`,
    [160, 126],
  ),
  'task-newcomer': entry(
    [222, 180],
    ['#4fc3ff', '#3f86f5'],
    ['新手任务', '第一桶金在这'],
    `${thing('rocket', 162, 126, 88, 4)}${thing('wrapped-gift', 84, 142, 54, -6)}${twinkle(204, 88, 8)}${twinkle(122, 104, 6)}`,
    [160, 126],
  ),
}

const metals = {
  gold: { colours: ['#fff3b0', '#ffc93f', '#f09a1a'], dark: '#a85a00', gem: '#ff4a5f' },
  silver: { colours: ['#ffffff', '#c3d3ee', '#8fa5cf'], dark: '#4a5f8f', gem: '#5f8bff' },
  bronze: { colours: ['#ffe3cc', '#f0a878', '#c97648'], dark: '#83421c', gem: '#4fc79b' },
}

/** Goes around an avatar that fills the middle: 60 of 100 of the frame's width. */
function podiumFrame(metal: keyof typeof metals, place: number) {
  const { colours, dark, gem } = metals[metal]
  const leaves = [-1, 1]
    .flatMap((side) =>
      Array.from({ length: 8 }, (_, index) => {
        const angle = 90 + side * (24 + index * 16)
        const turn = (angle * Math.PI) / 180
        const size = 1.05 - index * 0.05
        return [24, -30].map(
          (lean) =>
            `<path transform="translate(${120 + Math.cos(turn) * 92} ${120 + Math.sin(turn) * 92}) rotate(${angle + side * (90 + lean)}) scale(${size})" d="M0 0Q12-11 29 0 12 11 0 0"/>`,
        )
      }),
    )
    .join('')
  return svg(
    240,
    240,
    `<defs><linearGradient id="metal" x2=".5" y2="1">${stops(...colours)}</linearGradient></defs>
    <g fill="url(#metal)" stroke="${dark}" stroke-opacity=".35" stroke-width="1.500">${leaves}</g>
    <circle cx="120" cy="120" r="78" fill="none" stroke="url(#metal)" stroke-width="13"/><g fill="none" stroke="${dark}" stroke-opacity=".4" stroke-width="1.500"><circle cx="120" cy="120" r="84.500"/><circle cx="120" cy="120" r="72"/></g>
    <g transform="translate(120 46) scale(.95)" stroke="${dark}" stroke-opacity=".5" stroke-width="2" stroke-linejoin="round"><path fill="url(#metal)" d="M-36 10-42-22-20-8 0-36 20-8 42-22 36 10Q0 18-36 10z"/>
      <g fill="${gem}"><circle cx="-42" cy="-24" r="5"/><circle cy="-37" r="6"/><circle cx="42" cy="-24" r="5"/><path d="M0-12 8-2 0 8-8-2z"/></g></g>
    <g transform="translate(120 200)"><path fill="url(#metal)" stroke="${dark}" stroke-opacity=".5" stroke-width="2" d="M-22-18H22L28 0 22 18H-22L-28 0z"/>${headline(0, 12, 34, String(place), dark, 'text-anchor="middle"')}</g>`,
    sharpness,
  )
}

/** A title on a ribbon. */
function title(text: string, [light, middle, deep]: [string, string, string], edge: string) {
  return svg(
    300,
    84,
    `<defs><linearGradient id="band" x2="0" y2="1">${stops(light, middle, deep)}</linearGradient></defs>
    <path fill="${edge}" d="M4 24H70V74H4L22 49zM296 24H230V74H296L278 49z"/>
    <path fill="#000" opacity=".25" d="M42 66 70 74V60zM258 66 230 74V60z"/>
    <path fill="url(#band)" stroke="#fff3c4" stroke-width="3" stroke-linejoin="round" d="M42 10Q150 0 258 10V66Q150 56 42 66z"/>
    ${twinkle(56, 18, 7, '#fff')}${twinkle(246, 56, 7, '#fff')}
    ${headline(150, 47, 38, text, '#fff', `text-anchor="middle" stroke="${edge}" stroke-width="6" stroke-linejoin="round" paint-order="stroke"`)}`,
  )
}

const portrait = (number: number, x: number, y: number, radius: number) => {
  const face = readFileSync(new URL(`../../server/assets/avatar/${number}.jpg`, import.meta.url), 'base64')
  return `<g transform="translate(${x} ${y})"><circle r="${radius + 8}" fill="#fff3d0"/><image x="${-radius}" y="${-radius}" width="${radius * 2}" height="${radius * 2}" style="clip-path:circle(50%)" href="data:image/jpeg;base64,${face}"/></g>`
}

const heading = (y: number, text: string) =>
  `${headline(375, y, 50, text, '#fff3c4', 'text-anchor="middle"')}
  <g fill="#ffd98a"><path d="M96 ${y - 19}H${330 - text.length * 25}v4H96zM654 ${y - 19}H${420 + text.length * 25}v4H654z" opacity=".6"/>${twinkle(336 - text.length * 25, y - 17, 12, '#ffd98a')}${twinkle(414 + text.length * 25, y - 17, 12, '#ffd98a')}</g>`

const card = (y: number, height: number) =>
  `<rect x="40" y="${y + 8}" width="670" height="${height}" rx="32" fill="#8f0a18" opacity=".3"/><rect x="40" y="${y}" width="670" height="${height}" rx="32" fill="#fff8ea"/>`

function step(number: number, y: number, name: string, text: string, below: string) {
  return `<circle cx="136" cy="${y}" r="58" fill="#ffe6c4"/>${thing(name, 136, y, 78)}
    <circle cx="184" cy="${y - 42}" r="20" fill="#f5384b"/>${headline(184, y - 32, 28, String(number), '#fff', 'text-anchor="middle"')}
    ${headline(228, y - 6, 38, text, '#b81c26')}${line(228, y + 36, 27, below, '#94655a')}`
}

const pastime = (x: number, y: number, name: string, text: string, below: string) =>
  `<rect x="${x}" y="${y}" width="325" height="270" rx="28" fill="#fff8ea"/><circle cx="${x + 162}" cy="${y + 100}" r="72" fill="#ffe6c4"/>${thing(name, x + 162, y + 100, 108)}
  ${headline(x + 162, y + 214, 36, text, '#b81c26', 'text-anchor="middle"')}${line(x + 162, y + 249, 25, below, '#94655a', 'text-anchor="middle"')}`

/**
 * The page writes its headline between 110 and 270, lays its button over 1070 to 1165, and writes two figures at 1327,
 * from 211 and from 500 on; their captions stand below them.
 */
const poster = `<defs>
    <linearGradient id="red" gradientUnits="userSpaceOnUse" x2="0" y2="1300">${stops('#9c0a1e', '#d21f2b', '#f2423a')}</linearGradient>
    <radialGradient id="shine">${stops('#fff0b8', '#ffc76b', '#ff8a4a00')}</radialGradient>
    <linearGradient id="paper" x2="0" y2="1">${stops('#ff6a52', '#e3202f')}</linearGradient><linearGradient id="flap" x2="0" y2="1">${stops('#c9142a', '#f04a3f')}</linearGradient>${shade}</defs>
  <rect width="750" height="3500" fill="url(#red)"/>
  <g fill="#ffb38a" opacity=".13">${rays(375, 690, 1100, 20)}</g><circle cx="375" cy="690" r="330" fill="url(#shine)" opacity=".9"/>
  <rect x="175" y="296" width="400" height="58" rx="29" fill="#7a0616" opacity=".55"/>${headline(375, 336, 32, '好友一起玩 奖励一起拿', '#ffe9b0', 'text-anchor="middle"')}
  <ellipse cx="375" cy="950" rx="230" ry="20" fill="#6a0010" opacity=".5" filter="url(#shade)"/>
  <path fill="url(#flap)" d="M215 640 375 520 535 640z"/>
  ${thing('yen-banknote', 375, 548, 190)}${coin(290, 602, 92, -14)}${coin(462, 604, 92, 12)}${coin(376, 628, 104)}
  <path fill="url(#paper)" d="M215 640Q375 770 535 640V900a36 36 0 0 1-36 36H251a36 36 0 0 1-36-36z"/><path fill="none" stroke="#ffd98a" stroke-width="6" d="M215 640Q375 770 535 640"/>
  <circle cx="375" cy="790" r="62" fill="#ffd98a"/><circle cx="375" cy="790" r="52" fill="#ffe9b0"/>${headline(375, 813, 64, '邀', '#d9232c', 'text-anchor="middle"')}
  <g fill="none" stroke="#ffe9b0" stroke-width="5" stroke-linecap="round" stroke-dasharray="2 15"><path d="M180 520Q210 600 226 640M570 520Q540 600 524 640M128 800Q170 820 210 800M622 800Q580 820 540 800"/></g>
  ${portrait(7, 152, 464, 58)}${portrait(24, 598, 464, 58)}${portrait(5, 96, 762, 50)}${portrait(18, 654, 762, 50)}
  ${coin(70, 610, 50, -12)}${coin(682, 612, 56, 12)}${coin(168, 908, 60, -10)}${coin(590, 914, 52, 10)}${coin(375, 424, 44)}
  ${twinkle(274, 440, 14, '#fff3c4')}${twinkle(486, 432, 12, '#fff3c4')}${twinkle(48, 420, 10, '#fff3c4')}${twinkle(702, 400, 12, '#fff3c4')}${twinkle(60, 880, 12, '#fff3c4')}${twinkle(694, 890, 14, '#fff3c4')}
  ${thing('party-popper', 70, 980, 88)}<g transform="translate(750 0) scale(-1 1)">${thing('party-popper', 70, 980, 88)}</g>

  ${card(1020, 450)}
  ${headline(375, 1248, 34, '我的邀请成果', '#b81c26', 'text-anchor="middle"')}<path fill="#f0b8a0" d="M150 1236H250v3H150zM500 1236H600v3H500z"/>
  <rect x="72" y="1284" width="292" height="154" rx="24" fill="#ffeed6"/><rect x="386" y="1284" width="292" height="154" rx="24" fill="#ffeed6"/>
  ${thing('handshake', 142, 1361, 88)}${purse(440, 1361, 88)}
  ${line(211, 1406, 26, '已邀请好友', '#94655a')}${line(500, 1406, 26, '累计收益', '#94655a')}

  ${heading(1590, '三步邀请好友')}${card(1632, 570)}
  <path stroke="#f5c9a8" stroke-width="4" stroke-dasharray="3 11" stroke-linecap="round" d="M136 1800V1850M136 1980V2030"/>
  ${step(1, 1736, 'mobile-phone-with-arrow', '打开我的邀请码', '点上方按钮 把它发给好友')}
  ${step(2, 1916, 'waving-hand', '好友注册加入', '在「我的推荐」里填你的用户号')}
  ${step(3, 2096, 'wrapped-gift', '收益轻松到手', '回到这里 随时查看')}

  ${heading(2340, '好友来了一起玩')}
  ${pastime(40, 2384, 'speech-balloon', '聊天交友', '遇见有趣的人')}${pastime(385, 2384, 'studio-microphone', '语音房间', '唱歌谈心不打烊')}
  ${pastime(40, 2674, 'clipboard', '任务集市', '动动手指赚星币')}${pastime(385, 2674, 'video-game', '休闲游戏', '和朋友比一比')}

  ${heading(3040, '温馨提示')}${card(3080, 230)}
  <g fill="#f5384b"><circle cx="88" cy="3139" r="7"/><circle cx="88" cy="3195" r="7"/><circle cx="88" cy="3251" r="7"/></g>
  ${line(112, 3149, 29, '邀请好友之前 请先绑定手机号', '#7a4a40')}${line(112, 3205, 29, '推荐人只能设置一次 请好友仔细核对', '#7a4a40')}${line(112, 3261, 29, '邀请人数和收益 以本页显示为准', '#7a4a40')}
  <g fill="#c9182a" opacity=".6"><path d="M0 3440a70 70 0 0 1 130-30 60 60 0 0 1 110 10 80 80 0 0 1 150-14 64 64 0 0 1 116 4 76 76 0 0 1 140-6 60 60 0 0 1 104 26V3500H0z"/></g>
  ${coin(110, 3440, 56, -12)}${coin(640, 3436, 60, 12)}${headline(375, 3440, 40, '好友已经在路上了', '#ffe9b0', 'text-anchor="middle"')}${twinkle(200, 3376, 11, '#ffd98a')}${twinkle(566, 3370, 13, '#ffd98a')}`

/** The poster comes in pieces, cut where nothing stands, so that the first screen need not wait for the rest. */
const cuts = [0, 1510, 2250, 3500]
const posterPieces = cuts.slice(1).map((end, index) => {
  const start = cuts[index]!
  return {
    name: `invite-${index + 1}`,
    height: end - start,
    markup: svg(750, end - start, at(0, -start, poster), sharpness),
  }
})

const image = (name: string, markup: string, width: number, height: number, type = 'webp'): Picture => ({
  file: `app/static/${name}.${type}`,
  markup: lettered(markup),
  width: Math.ceil(width),
  height: Math.ceil(height),
  quality: 76,
})

const large = (name: string, markup: string, width: number, height: number) =>
  image(`image/${name}`, markup, width * sharpness, height * sharpness)

export const tasks = [
  large('banner1', earning, 690, 280),
  large('banner3', publishing, 690, 280),
  large('task-daily', entries['task-daily'], 226, 370),
  large('task-ranking', entries['task-ranking'], 454, 180),
  large('task-invite', entries['task-invite'], 222, 180),
  large('task-newcomer', entries['task-newcomer'], 222, 180),
  large('podium-1', podiumFrame('gold', 1), 240, 240),
  large('podium-2', podiumFrame('silver', 2), 240, 240),
  large('podium-3', podiumFrame('bronze', 3), 240, 240),
  image('zqwz', title('最强王者', ['#ffe08a', '#ffb02e', '#f5801a'], '#b8410a'), 300, 84, 'png'),
  image('aoshizs', title('傲世宗师', ['#d3c4ff', '#9b7bff', '#6a4be0'], '#3f239b'), 300, 84, 'png'),
  image('cfds', title('超凡大师', ['#a9ecf5', '#4fb8e0', '#2f86c9'], '#12527f'), 300, 84, 'png'),
  image('image/rank_1', svg(96, 96, thing('1st-place-medal', 48, 48, 96)), 96, 96, 'png'),
  image('image/rank_2', svg(96, 96, thing('2nd-place-medal', 48, 48, 96)), 96, 96, 'png'),
  ...posterPieces.map(({ name, markup, height }) => large(name, markup, 750, height)),
]
