/**
 * Draws the two icon fonts and their style sheet from the tables below: `npx tsx scripts/make-fonts.ts`.
 * An icon is named by its set and its name there; see app/static/licences.md for the sets.
 */
import { writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { Readable } from 'node:stream'
import { text } from 'node:stream/consumers'
import svg2ttf from 'svg2ttf'
import { SVGIcons2SVGFontStream } from 'svgicons2svgfont'

/** Class name, code point, icon. A glyph without a class is drawn by its code point. */
type Glyph = [className: string | null, codePoint: number, icon: string]

/**
 * Within one table a code point may stand only once, but the two tables may use the same one for
 * different drawings: 0xe612 is a house here and a chat bubble in yticon. Rows with null get no
 * rule in the style sheet, so whoever uses them writes the character itself.
 */
const iconfont: Glyph[] = [
  ['icon-faxian', 0xe609, 'mingcute/compass-fill'],
  ['icon-faxian1', 0xe615, 'ri/compass-3-line'],
  ['icon-shouye', 0xe626, 'mingcute/home-4-fill'],
  ['icon-wode', 0xe635, 'mingcute/user-3-fill'],
  ['icon-a-Frame20', 0xe608, 'mingcute/planet-fill'],
  ['icon-zhoubianyule', 0xe776, 'mingcute/mic-fill'],
  ['icon-hongbao', 0xe6c5, 'mingcute/red-packet-fill'],
  [null, 0xe612, 'mingcute/home-4-fill'],
  [null, 0xe61a, 'mingcute/volume-fill'],
  [null, 0xe633, 'ri/arrow-down-s-line'],
  [null, 0xe68b, 'ri/qr-scan-2-line'],
  [null, 0xe71b, 'mingcute/volume-off-fill'],
  [null, 0xe739, 'ri/share-forward-line'],
]

/**
 * A class that also stands in iconfont needs the same code point in both tables, since the style
 * sheet has one rule for each class. This holds for icon-shouye, which is 0xe626 in both.
 */
const yticon: Glyph[] = [
  ['icon-jiantour-copy', 0xe600, 'ri/arrow-right-line'],
  ['icon-arrow-fine-up', 0xe601, 'ri/arrow-up-line'],
  ['icon-arrow-left-bottom', 0xe602, 'ri/arrow-left-down-line'],
  ['icon-arrow-right-bottom', 0xe603, 'ri/arrow-right-down-line'],
  ['icon-arrow-left-top', 0xe604, 'ri/arrow-left-up-line'],
  ['icon-zuojiantou-up', 0xe605, 'ri/arrow-left-line'],
  ['icon-you', 0xe606, 'ri/arrow-right-s-line'],
  ['icon-forward', 0xe607, 'ri/share-forward-line'],
  ['icon-xiatubiao--copy', 0xe608, 'ri/arrow-down-s-line'],
  ['icon-gouwuche', 0xe609, 'ri/shopping-cart-2-fill'],
  ['icon-jia2', 0xe60a, 'ri/add-circle-line'],
  ['icon--jianhao', 0xe60b, 'ri/subtract-line'],
  ['icon-icon-test', 0xe60c, 'ri/apps-2-line'],
  ['icon-saomiao', 0xe60d, 'ri/qr-scan-2-line'],
  ['icon-hot', 0xe60e, 'ri/fire-fill'],
  ['icon-shezhi', 0xe60f, 'ri/settings-3-line'],
  ['icon-tuijian', 0xe610, 'ri/thumb-up-line'],
  ['icon-iconfontweixin', 0xe611, 'ri/wechat-fill'],
  ['icon-pinglun-copy', 0xe612, 'ri/chat-3-line'],
  ['icon-zuoshang', 0xe613, 'ri/corner-left-up-line'],
  ['icon-dizhi', 0xe614, 'ri/map-pin-line'],
  ['icon-zuanshi', 0xe615, 'ri/vip-diamond-line'],
  ['icon-zhengxinchaxun-zhifubaoceping-', 0xe616, 'ri/shield-check-line'],
  ['icon-dianzan-ash', 0xe617, 'ri/thumb-up-fill'],
  ['icon-xiaoxi', 0xe618, 'ri/message-3-line'],
  ['icon-iconfontshanchu1', 0xe619, 'ri/delete-bin-6-line'],
  ['icon-weixinzhifu', 0xe61a, 'ri/wechat-pay-fill'],
  ['icon-fork', 0xe61b, 'ri/close-line'],
  ['icon-jia1', 0xe61c, 'ri/add-line'],
  ['icon-shezhi1', 0xe61d, 'ri/settings-4-line'],
  ['icon-fenxiang2', 0xe61e, 'ri/share-line'],
  ['icon-weixin', 0xe61f, 'mingcute/wechat-fill'],
  ['icon-fenlei1', 0xe620, 'ri/layout-grid-line'],
  ['icon-dianhua-copy', 0xe621, 'ri/phone-line'],
  ['icon-shanchu4', 0xe622, 'ri/close-circle-line'],
  ['icon-erjiye-yucunkuan', 0xe623, 'ri/hand-coin-line'],
  ['icon-shang', 0xe624, 'ri/arrow-drop-up-fill'],
  ['icon-shouye', 0xe626, 'ri/home-5-line'],
  ['icon-xia', 0xe62d, 'ri/arrow-drop-down-fill'],
  ['icon-shoucang2', 0xe62e, 'ri/heart-3-fill'],
  ['icon-xuanzhong2', 0xe62f, 'ri/checkbox-circle-fill'],
  ['icon-gouwuche_', 0xe630, 'ri/shopping-cart-2-line'],
  ['icon-shouhoutuikuan', 0xe631, 'ri/exchange-cny-line'],
  ['icon-icon-test1', 0xe632, 'ri/function-line'],
  ['icon-tuandui', 0xe633, 'ri/team-line'],
  ['icon-alipay', 0xe636, 'ri/alipay-fill'],
  ['icon-zuo', 0xe63c, 'ri/arrow-left-s-line'],
  ['icon-bangzhu1', 0xe63d, 'ri/question-line'],
  ['icon-shoucang', 0xe645, 'ri/heart-3-line'],
  ['icon-bianji', 0xe646, 'ri/edit-line'],
  ['icon-naozhong', 0xe64a, 'ri/alarm-line'],
  ['icon-comment', 0xe64f, 'ri/chat-1-line'],
  ['icon-iLinkapp-', 0xe654, 'ri/links-line'],
  ['icon-share', 0xe656, 'ri/share-box-line'],
  ['icon-kafei', 0xe66a, 'ri/cup-line'],
  ['icon-bangzhu', 0xe679, 'ri/customer-service-2-line'],
  ['icon-pingjia', 0xe67b, 'ri/chat-smile-2-line'],
  ['icon-Group-', 0xe688, 'ri/group-line'],
  ['icon-huifu', 0xe68b, 'ri/reply-line'],
  ['icon-daifukuan', 0xe68f, 'ri/wallet-3-line'],
  ['icon-shoucang_xuanzhongzhuangtai', 0xe6a9, 'ri/heart-fill'],
  ['icon-lishijilu', 0xe6b9, 'ri/history-line'],
  ['icon-yiguoqi1', 0xe700, 'ri/calendar-close-line'],
  ['icon-fenlei', 0xe706, 'ri/menu-line'],
  ['icon-xingxing', 0xe70b, 'ri/star-fill'],
  ['icon-shouhuodizhi', 0xe712, 'ri/map-pin-2-line'],
  ['icon-yishouhuo', 0xe71a, 'ri/inbox-archive-line'],
  ['icon-icon--', 0xe744, 'ri/notification-3-line'],
  ['icon-sousuo', 0xe7ce, 'ri/search-line'],
  ['icon-jiazailoading-A', 0xe8fc, 'ri/loader-4-line'],
  ['icon-yiguoqi', 0xe997, 'ri/calendar-close-fill'],
]

/**
 * Loads the icon sets as JSON by a name put together at run time. Its cache means that a set is
 * read from disk once, though drawing asks for it again with each glyph.
 */
const require = createRequire(import.meta.url)

function drawing(icon: string) {
  const [set, name] = icon.split('/')
  const { icons } = require(`@iconify-json/${set}/icons.json`) as { icons: Record<string, { body: string }> }
  const body = icons[name!]?.body
  // A font knows areas only: a stroke would come out as a blot.
  if (!body || body.includes('stroke=')) throw new Error(`${icon} is missing or drawn with strokes`)
  // The set holds only what goes inside the svg element, so the box of 24 is added here.
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 24 24" width="24" height="24">${body}</svg>`
}

/**
 * Feeds the drawings into a stream that joins them into one SVG font, then converts that text to
 * TrueType. A bad icon throws before the file of its family is written, so the old font stays in
 * place.
 */
async function makeFont(family: string, glyphs: Glyph[]) {
  // A drawing 24 high becomes 1200 font units high, 50 for each unit of the grid, and the lowest
  // 150 lie below the baseline.
  const font = new SVGIcons2SVGFontStream({ fontName: family, fontHeight: 1200, descent: 150 })
  for (const [className, codePoint, icon] of glyphs) {
    // A glyph without a class is named by its code point in hex, such as e612. The character in
    // unicode is what the rules in the style sheet, or a page itself, must write to get the
    // drawing.
    const metadata = { name: className ?? codePoint.toString(16), unicode: [String.fromCodePoint(codePoint)] }
    // The font stream reads the name and character of a glyph from a metadata property on the
    // glyph's own stream, hence the assign.
    font.write(Object.assign(Readable.from([drawing(icon)]), { metadata }))
  }
  // Has to come before the text is awaited: the font is finished only once no more glyphs can
  // follow, and text waits for that end.
  font.end()
  // A fixed time keeps the file the same as long as the drawings are.
  writeFileSync(`app/static/font/${family}.ttf`, svg2ttf(await text(font), { ts: 0 }).buffer)
}

/** Both fonts share the class names: the font class beside them decides which drawing a code point gets. */
function styleSheet() {
  // A class found in both tables keeps the code point of the later one, yticon. All rows without a
  // class fall together under the single key null, so one delete removes them.
  const codePoints = new Map([...iconfont, ...yticon].map(([className, codePoint]) => [className, codePoint]))
  codePoints.delete(null)
  // The doubled backslash leaves one in the sheet, so 0xe609 becomes the CSS escape '\e609'.
  const rules = [...codePoints].map(
    ([name, code]) => `.${name}::before {\n  content: '\\${code.toString(16)}';\n}`,
  )
  // The addresses are relative to app/common, where the sheet is written. With font-display set to
  // block, an icon stays blank while its font loads instead of showing a substitute character.
  return `/* Made by scripts/make-fonts.ts: change the tables there. */
@font-face {
  font-family: iconfont;
  font-display: block;
  src: url('../static/font/iconfont.ttf');
}

@font-face {
  font-family: yticon;
  font-display: block;
  src: url('../static/font/yticon.ttf');
}

/* Phones load it once a page names it. */
@font-face {
  font-family: NotoMono-Regular;
  src: url('../static/font/NotoMono-Regular.woff2');
}

.iconfont,
.yticon {
  font-size: 16px;
  font-style: normal;
  font-weight: normal;
  line-height: 1;
  -webkit-font-smoothing: antialiased;
  -moz-osx-font-smoothing: grayscale;
}

.iconfont {
  font-family: iconfont;
}

.yticon {
  font-family: yticon;
}

${rules.join('\n\n')}
`
}

// These paths start at the working directory, so the script has to run from the root of the
// project. The sheet comes last: if an icon is missing from either table, it isn't rewritten.
await makeFont('iconfont', iconfont)
await makeFont('yticon', yticon)
writeFileSync('app/common/icons.css', styleSheet())
