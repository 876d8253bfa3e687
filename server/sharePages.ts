import { Hono } from 'hono'
import { html, raw } from 'hono/html'
import { encodeQR } from 'qr'
import type { Media } from '#contract/posts'
import { htmlDecodeByRegExp } from '#contract/escaped'
import type { Database } from './database'
import { type Html, htmlPage } from './htmlPage'
import { addressOf } from './media/addresses'
import { nameOf, userByNumber } from './rules/account/accounts'
import { publicPost } from './rules/posts/posts'
import { groupInfo } from './rules/chat/conversations'
import { publicMessage } from './rules/mapTalk'
import type { User } from './tables/users'
import { originOf } from './thisMachine'

/** What people see who open a shared link outside the app. */
export const sharePages = (db: Database) =>
  new Hono()
    .get('/share.html', (c) => person(db, originOf(c), c.req.query('ucode')))
    .get('/scode.html', (c) => person(db, originOf(c), c.req.query('uid')))
    .get('/article.html', (c) => article(db, c.req.query()))
    .get('/api/letter/qrcode', (c) => crowd(db, originOf(c), c.req.query('session_code')))

function person(db: Database, origin: string, waste_id = '') {
  const user = userByNumber(db, Number(waste_id))
  if (!user) return missing('这个分享码已经失效')
  return page(
    `${nameOf(user)}的分享码`,
    html`${headOf(user, `ID ${user.waste_id}`)} ${user.bio && html`<p>${user.bio}</p>`}
      ${codeOf(new URL(`/share.html?ucode=${user.waste_id}&type=common`, origin))}
      <p class="hint">
        打开 Wenlo交友，用“扫一扫”扫描上面的分享码，或在“推荐朋友”里搜索 ID ${user.waste_id}，就能关注 Ta。
      </p>`,
  )
}

function crowd(db: Database, origin: string, session_code = '') {
  const group = groupInfo(db, Number(session_code) || 0)
  if (!group) return missing('这个群聊已经解散')
  return page(
    `${group.crowd_name}的群二维码`,
    html`${head(group.crowd_logo, group.crowd_name, `${group.crowd_user_number}位成员`)}
      <p>${group.crowd_describe}</p>
      ${codeOf(new URL(`/api/letter/qrcode?session_code=${Number(session_code)}&scence=crowd`, origin))}
      <p class="hint">打开 Wenlo交友，用“扫一扫”扫描上面的二维码，就能加入群聊。</p>`,
  )
}

/** A link as a QR code. */
export const codeOf = ({ href }: URL) =>
  html`<div class="code">${raw(encodeQR(href, 'svg', { ecc: 'medium', border: 2 }))}</div>`

/** `classify` 0: a post. 6 with `type` 4: a message on the map. Other things are only seen in the app. */
function article(db: Database, { article_id, uid, classify, type }: Record<string, string>) {
  const post = classify === '0' ? publicPost(db, Number(article_id)) : undefined
  if (post) {
    const { author, article } = post
    return page(
      `${nameOf(author)}的说说`,
      html`${headOf(author, article.city)}
        <p class="text">${textOf(article.describe)}</p>
        ${article.pic.map(medium)}
        <p class="hint">打开 Wenlo交友，给 Ta 点赞、留言，看更多有趣的人。</p>`,
    )
  }
  const pinned = classify === '6' && type === '4' ? publicMessage(db, Number(article_id)) : undefined
  if (pinned) {
    const { author, message } = pinned
    return page(
      message.title,
      html`${headOf(author, message.title)}
        <p class="text">${message.describe}</p>
        ${message.pic.map(medium)}
        <p class="hint">打开 Wenlo交友，在“地图聊”里找到 Ta。</p>`,
    )
  }
  const sharer = userByNumber(db, Number(uid))
  if (!sharer) return missing('内容不存在或已被删除')
  return page(
    `${nameOf(sharer)}的分享`,
    html`${headOf(sharer, `ID ${sharer.waste_id}`)}
      <p class="hint">${nameOf(sharer)} 想和你分享一条内容，打开 Wenlo交友 才能看到。</p>`,
  )
}

const missing = (text: string) => page(text, html`<p class="hint">${text}</p>`, 404)

const headOf = (user: User, line: string) => head(user.avatar, nameOf(user), line)

const head = (picture: string, name: string, line: string) =>
  html`<header>
    <img src="${addressOf(picture, '')}" alt="" />
    <h1>${name}</h1>
    <small>${line}</small>
  </header>`

function medium({ type, value, toppic }: Pick<Media, 'type' | 'value' | 'toppic'>) {
  const address = addressOf(value, '')
  if (type === 'video')
    return html`<video src="${address}" poster="${addressOf(toppic, '')}" controls playsinline></video>`
  if (type === 'audio') return html`<audio src="${address}" controls></audio>`
  return html`<img src="${address}" alt="" />`
}

/** The bare text of an escaped HTML text. */
function textOf(describe: string) {
  const markup = htmlDecodeByRegExp(describe)
  const lines = markup.replace(/<br\s*\/?>|<\/p>/g, '\n').replace(/<[^<>]*>/g, '')
  return htmlDecodeByRegExp(lines).trim()
}

async function page(title: string, body: Html, status = 200) {
  const content = html`<main>${body}</main>
    <a href="/">打开 Wenlo交友</a>`
  const document = await htmlPage(`${title} - Wenlo交友`, style, content)
  return new Response(document, { status, headers: { 'content-type': 'text/html; charset=utf-8' } })
}

const style = `
  body {
    box-sizing: border-box; min-height: 100vh; margin: 0; padding: 40px 20px calc(32px + env(safe-area-inset-bottom));
    color: #1f2329; background: linear-gradient(160deg, #6a6df3, #9a7bf0);
    font: 16px/1.6 system-ui, "PingFang SC", "Noto Sans SC", sans-serif; overflow-wrap: anywhere;
  }
  main { max-width: 400px; margin: 0 auto; padding: 28px 20px; background: #fff; border-radius: 20px; }
  header { text-align: center; }
  header img { width: 84px; height: 84px; border-radius: 50%; }
  h1 { margin: 8px 0 0; font-size: 20px; }
  small { color: #636975; }
  p { text-align: center; }
  .text { text-align: left; white-space: pre-line; }
  .code svg { display: block; width: 200px; margin: 20px auto; }
  main > img, video, audio { display: block; width: 100%; margin-top: 12px; border-radius: 12px; }
  .hint { margin: 20px 0 0; color: #636975; font-size: 14px; text-wrap: balance; }
  a {
    display: block; max-width: 400px; margin: 24px auto 0; color: #5b5fef; background: #fff; border-radius: 26px;
    font-weight: 600; line-height: 52px; text-align: center; text-decoration: none;
  }
`
