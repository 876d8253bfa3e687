/*
 * Draws the pictures of a shopping guide as SVG markup and lists them in guide with their file,
 * size and quality. Small builders make one kind of picture from a pair of colours and the name of
 * a drawing, while pictures that exist once are written out as constants. Each of them goes
 * through picture, which adds the folder and passes the markup through lettered. All this happens
 * while the module loads, and the app's logo is read from disk then too, so the import fails if
 * that file is absent.
 */
import { readFileSync } from 'node:fs'
import { banner, ground, sharpness } from './banner'
import { icon } from './emoji'
import { headline, lettered, line } from './lettering'
import { at, coin, purse, stops, svg, thing, twinkle } from './shapes'
import type { Picture } from './studio'

/** The shopping guide. Its pages name these files under the shop's own root. */
const folder = 'server/assets/shop/static'

/**
 * The order matters: gradients run from light to deep, and shop also takes deep for the stripes
 * and outlines of its awning.
 */
type Colours = [light: string, deep: string]

/** A service that sells things: what it is known for, under an awning. */
function shop([light, deep]: Colours, drawing: string) {
  // One strip of the awning, 24 wide: down from y 40 to 74, then a half circle of radius 12 back
  // to its left edge. Six of them run from x 28 to 28 + 6 * 24 = 172, so the awning juts out by 8
  // on both sides of the house, which spans 36 to 164. Even ones are white, so the row starts
  // white and ends coloured.
  const stripe = (index: number) =>
    `<path fill="${index % 2 ? deep : '#fff'}" d="M${28 + index * 24} 40h24v34a12 12 0 0 1-24 0z"/>`
  // Painted from back to front. The awning comes last because it hangs over the top of the house,
  // from 60 down to 74 + 12 = 86.
  return svg(
    200,
    200,
    `<defs><linearGradient id="shop" x2=".6" y2="1">${stops(light, deep)}</linearGradient></defs><rect width="200" height="200" fill="url(#shop)"/>
    <path fill="#fff" d="M36 60H164V158a12 12 0 0 1-12 12H48a12 12 0 0 1-12-12z"/>${thing(drawing, 100, 126, 78)}
    <g stroke="${deep}" stroke-width="1.500">${[0, 1, 2, 3, 4, 5].map(stripe).join('')}</g>`,
  )
}

/**
 * These pairs serve the entries, so a change to one recolours each entry that names it; the shop
 * signs in guide bring their own.
 */
const red: Colours = ['#ff8a7a', '#f0384b']
const orange: Colours = ['#ffc46b', '#ff7f2f']
const gold: Colours = ['#ffe08a', '#f9a825']
const pink: Colours = ['#ffb0cf', '#f2609a']
const violet: Colours = ['#c3b0ff', '#7a5cf0']
const blue: Colours = ['#9fd0ff', '#3f86f5']
const green: Colours = ['#a5e8c0', '#2fb783']
const black: Colours = ['#5b5f78', '#1f2133']

/** An entry of a home page: a thing, or a price, on a coloured disc. */
const entry = ([light, deep]: Colours, drawing: string) =>
  svg(
    120,
    120,
    `<defs><linearGradient id="disc" x2=".6" y2="1">${stops(light, deep)}</linearGradient></defs>
    <rect width="120" height="120" rx="44" fill="url(#disc)"/><circle cx="94" cy="22" r="34" fill="#fff" opacity=".18"/>
    ${drawing === 'purse' ? purse(60, 60, 78) : /\d/.test(drawing) && !drawing.includes('-') ? headline(60, 78, 50, drawing, '#fff', 'text-anchor="middle"') : thing(drawing, 60, 60, 74)}`,
  )

/**
 * The key is the path below the folder, with its extension; the value gives the colours and what
 * lies on the disc. entry tests that string in order: 'purse' calls its own drawing, a string with
 * a digit and no hyphen, such as '9.9', is written as a price, and the rest goes to thing as a
 * name. The hyphen keeps '1st-place-medal' a drawing despite its digit. A name with a digit but no
 * hyphen would be printed as text.
 */
const entries: Record<string, [Colours, string]> = {
  'c-icon/tb_du.png': [violet, 'gem-stone'],
  'c-icon/tb_pinpai.png': [gold, 'handbag'],
  'c-icon/tb_jiu.png': [red, '9.9'],
  'c-icon/tb_gaoyong.png': [green, 'purse'],
  'c-icon/tb_chaozhi.png': [blue, 'thumbs-up'],
  'c-icon/tb_zhe.jpg': [pink, 'ticket'],
  'c-icon/tb_di.png': [green, 'chart-decreasing'],
  'c-icon/tb_bao.png': [blue, 'fire'],
  'c-icon/tb_qiang.png': [violet, 'alarm-clock'],
  'c-icon/tb_zhi.png': [orange, 'studio-microphone'],

  'fs-icon-bybt.png': [gold, 'red-envelope'],
  'fs-icon-pphh.png': [pink, 'shopping-bags'],
  'fs-icon-hyjx.png': [violet, 'glowing-star'],
  'fs-icon-gtbp.png': [blue, 'megaphone'],
  'fs-icon-ttbp.png': [red, 'handshake'],
  'fs-icon-qlbp.png': [orange, 'seedling'],
  'fs-icon-bpsx.png': [blue, 'rocket'],
  'fs-icon-jpsj.png': [green, '1st-place-medal'],
  'fs-icon-pphb.png': [black, 'crown'],
  'fs-icon-xsms.png': [violet, 'alarm-clock'],

  'c-icon/jtt-jingxuan.png': [violet, 'glowing-star'],
  'c-icon/jtt-99.png': [red, '9.9'],
  'c-icon/jtt-pingou.png': [gold, 'puzzle-piece'],
  'c-icon/jtt-ziying.png': [orange, 'convenience-store'],
  'c-icon/jtt-loudoudan.png': [green, 'lady-beetle'],
  'c-icon/jtt-gedabangdan.png': [pink, 'trophy'],
  'c-icon/jtt-shoucang.png': [black, 'crown'],
  'c-icon/jtt-jingdongpeisong.png': [blue, 'delivery-truck'],
  'c-icon/jtt-guoji.png': [green, 'globe-showing-asia-australia'],
  'c-icon/jtt-jiangli.png': [gold, 'wrapped-gift'],
}

/** One large thing and two small ones, as they lie on a banner. */
const trio = (large: string, right: string, left: string) =>
  `${thing(left, 424, 204, 84, -10)}${thing(large, 520, 144, 190, -4)}${thing(right, 624, 198, 92, 8)}
  ${twinkle(424, 62, 11)}${twinkle(628, 64, 13, '#fff3c4')}${twinkle(656, 124, 8)}`

/** The first colour is that of the strip behind the title bar while the slide shows. */
const banners = {
  'temp/banner1': banner(
    ['#f3533d', '#ff7a4a', '#ffab5c'],
    ['今日热卖', '大家都在买的好东西'],
    '#b0261a',
    trio('shopping-bags', 'fire', 'headphone'),
  ),
  'temp/banner2': banner(
    ['#fca827', '#ff9a3c', '#ff7a4a'],
    ['九块九包邮', '小钱也能买得开心'],
    '#b5530a',
    trio('package', 'yen-banknote', 'lotion-bottle'),
  ),
  'temp/banner3': banner(
    ['#fd4d4d', '#ff5f86', '#ff8fb8'],
    ['精选好货', '认真挑过的每一件'],
    '#b01a3f',
    trio('wrapped-gift', 'lipstick', 'high-heeled-shoe'),
  ),

  'task/task_banner1_Jc': banner(
    ['#cb573c', '#e87a4f', '#ffab6b'],
    ['任务平台', '完成任务 领取奖励'],
    '#7d2813',
    trio('clipboard', 'check-box-with-check', 'pencil'),
  ),
  'task/task_banner2_Jc': banner(
    ['#9fb4bd', '#b9cad0', '#cdd7da'],
    ['随时随地做', '一部手机就够了'],
    '#41606c',
    trio('mobile-phone', 'alarm-clock', 'hot-beverage'),
  ),
  'task/task_banner3_Jc': banner(
    ['#b74945', '#d9605a', '#f59a7a'],
    ['多劳多得', '每一份认真都有回报'],
    '#6f1a1a',
    `${purse(520, 144, 190)}${coin(424, 204, 70, -10)}${coin(624, 198, 78, 8)}${coin(420, 80, 36)}${twinkle(628, 64, 13, '#fff3c4')}${twinkle(656, 124, 8)}`,
  ),
}

/**
 * The words on the white pill are anchored at their middle, x 453, which is 346 + 214 / 2; if the
 * pill moves or grows, that number has to follow.
 */
const flashSale = svg(
  750,
  130,
  `${ground(750, 130, ['#ff3f5f', '#ff5a4a', '#ff8f3c'], [640, 65])}
  <circle cx="66" cy="65" r="42" fill="#fff" opacity=".92"/>${thing('high-voltage', 66, 65, 62, 6)}${headline(120, 84, 50, '限时秒杀')}
  <rect x="346" y="42" width="214" height="46" rx="23" fill="#fff" opacity=".92"/>${line(453, 74, 25, '手快有 手慢无', '#f0384b', 'text-anchor="middle"')}
  ${thing('alarm-clock', 654, 66, 98, 8)}${twinkle(590, 34, 9)}${twinkle(724, 100, 8)}`,
  sharpness,
)

/**
 * The disc touches all four edges and leaves the corners unpainted, which a png can keep clear and
 * a jpg cannot.
 */
const hot = svg(
  80,
  80,
  `<defs><linearGradient id="disc" x2=".6" y2="1">${stops('#ffe2c4', '#ffc4a0')}</linearGradient></defs><circle cx="40" cy="40" r="40" fill="url(#disc)"/>${thing('fire', 40, 38, 56)}`,
)

/** The name of the guide beside its bag, for the chooser and the registration page. */
const logo = svg(
  420,
  140,
  `<defs><linearGradient id="bag" x2=".5" y2="1">${stops('#8b8fff', '#5b5fef')}</linearGradient></defs>
  <path fill="none" stroke="#5b5fef" stroke-width="9" d="M46 50V38a24 24 0 0 1 48 0v12"/><path fill="url(#bag)" d="M20 46H120L128 116a12 12 0 0 1-12 12H24a12 12 0 0 1-12-12z"/>
  ${at(44, 62, icon('mingcute', 'heart-fill', 52))}${headline(152, 84, 58, 'Wenlo', '#2b2f6e')}${headline(342, 82, 36, '购物', '#ff7a5c')}${line(154, 120, 24, '好东西 一起省着买', '#8a8fb0')}`,
  sharpness,
)

/**
 * Nothing is painted around the pale oval, and the file is a jpg, which has no transparency, so
 * the colour there is that of the page on which it is rendered.
 */
const emptyCart = svg(
  400,
  320,
  `<ellipse cx="200" cy="170" rx="170" ry="118" fill="#f1f2ff"/><ellipse cx="200" cy="268" rx="104" ry="11" fill="#d9dcf5"/>
  ${thing('shopping-cart', 200, 180, 180)}${thing('zzz', 282, 82, 54, 8)}${twinkle(86, 96, 13, '#b9c0ff')}${twinkle(330, 178, 10, '#ffcf5c')}${twinkle(62, 200, 8, '#ffb3c6')}`,
)

/**
 * The two waves lie over one another and both run down to the lower edge. Where they overlap,
 * their white adds up to 1 - 0.86 * 0.8, about 0.31.
 */
const profile = svg(
  750,
  360,
  `<defs><linearGradient id="sky" x2="1" y2="1">${stops('#7d86ff', '#8f6bf5', '#ff9dbd')}</linearGradient></defs><rect width="750" height="360" fill="url(#sky)"/>
  <g fill="#fff"><circle cx="650" cy="70" r="150" opacity=".1"/><circle cx="690" cy="40" r="90" opacity=".12"/><path opacity=".14" d="M0 300Q150 230 330 290T750 250V360H0z"/><path opacity=".2" d="M0 330Q200 270 420 326T750 300V360H0z"/></g>
  ${twinkle(520, 90, 12, '#fff', 0.7)}${twinkle(420, 50, 8, '#fff', 0.6)}${twinkle(600, 200, 9, '#fff', 0.6)}`,
)

/**
 * Both states have the same outer size, so the mark does not jump when it is chosen: the full disc
 * has a radius of 26, and the empty one 24 plus half of its stroke of 4.
 */
const tick = (chosen: boolean) =>
  svg(
    60,
    60,
    chosen
      ? `<circle cx="30" cy="30" r="26" fill="#ff3766"/><path fill="none" stroke="#fff" stroke-width="6" stroke-linecap="round" stroke-linejoin="round" d="m19 31 8 8 15-17"/>`
      : `<circle cx="30" cy="30" r="24" fill="#fff" stroke="#c3c7d6" stroke-width="4"/>`,
  )

/**
 * The icon is asked for at 60, the same as the square around it, so it has no margin beyond its
 * own.
 */
const grey = (name: string) => svg(60, 60, icon('mingcute', name, 60, '#8a8f9f'))

/** The app's own sign, in the middle of codes. */
const sign = readFileSync(new URL('../../app/static/logo.svg', import.meta.url), 'utf8').replace(
  '<svg ',
  '<svg width="60" height="60" ',
)

/**
 * Width and height are those of the finished file, so what is drawn with sharpness must pass its
 * size multiplied by it, as the banners do with 690 and 280. Square pictures leave out the height.
 * Text gets its treatment by lettered only here, so a new picture should come this way too.
 */
const picture = (file: string, markup: string, width: number, height = width): Picture => ({
  file: `${folder}/${file}`,
  markup: lettered(markup),
  width,
  height,
  quality: 78,
})

/**
 * Keys of entries bring their extension, while the banners get .jpg here. The logo's size is
 * written as plain numbers, 1.5 times the 420 by 140 of its drawing, and does not follow a change
 * of sharpness by itself. One shop sign with a cart is listed under two file names, so a change to
 * it has to be made twice.
 */
export const guide = [
  picture('logo.png', logo, 630, 210),
  picture('c-icon/jd-logo.jpg', shop(['#ff8a7a', '#e0283c'], 'delivery-truck'), 200),
  picture('c-icon/pdd-logo.jpg', shop(['#ffb08a', '#f0503c'], 'shopping-cart'), 200),
  picture('c-icon/tm-logo.jpg', shop(['#ffc98a', '#ff7a1f'], 'shopping-bags'), 200),
  picture('c-icon/task-logo.jpg', shop(['#9fc0ff', '#4f6df5'], 'clipboard'), 200),
  picture('pinduoduo.png', shop(['#ffb08a', '#f0503c'], 'shopping-cart'), 200),
  ...Object.entries(entries).map(([file, [colours, drawing]]) => picture(file, entry(colours, drawing), 120)),
  ...Object.entries(banners).map(([name, markup]) =>
    picture(`${name}.jpg`, markup, 690 * sharpness, 280 * sharpness),
  ),
  picture('temp/secskill-img.jpg', flashSale, 750 * sharpness, 130 * sharpness),
  picture('temp/h1.png', hot, 80),
  picture('emptyCart.jpg', emptyCart, 400, 320),
  picture('user-bg3.png', profile, 750, 360),
  picture('selected.png', tick(true), 60),
  picture('select.png', tick(false), 60),
  picture('c-icon/delete.png', grey('delete-2-line'), 60),
  picture('c-icon/attention.png', grey('eye-2-line'), 60),
  picture('c-icon/attention_forbid.png', grey('eye-close-line'), 60),
  picture('60x60.png', sign, 60),
]
