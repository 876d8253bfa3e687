import { eq } from 'drizzle-orm'
import { Hono } from 'hono'
import { html } from 'hono/html'
import { appLink } from '#contract/appLinks'
import type { Media } from '#contract/posts'
import { htmlDecodeByRegExp } from '#contract/escaped'
import type { Database } from './database'
import { type Html, htmlPage } from './htmlPage'
import { addressOf } from './media/addresses'
import { countOf } from './queries'
import { nameOf, userByNumber } from './rules/account/accounts'
import { publicPost } from './rules/posts/posts'
import { groupInfo } from './rules/chat/conversations'
import { publicMessage } from './rules/mapTalk'
import { publicVideo } from './rules/video/videos'
import { map_messages } from './tables/mapTalk'
import { articles } from './tables/posts'
import type { User } from './tables/users'
import { videos } from './tables/videos'

/** What people see who open a shared link outside the app. */
export const sharePages = (db: Database) =>
  new Hono()
    .get('/share.html', (c) => person(db, c.req.query('ucode')))
    .get('/scode.html', (c) => person(db, c.req.query('uid')))
    .get('/article.html', (c) => article(db, c.req.query()))
    .get('/api/letter/qrcode', (c) => crowd(db, c.req.query('session_code')))

function person(db: Database, waste_id = '') {
  const user = userByNumber(db, Number(waste_id))
  if (!user) return missing('这个分享码已经失效')
  return page(
    `${nameOf(user)}的分享码`,
    html`${headOf(user, `ID ${user.waste_id}`)} ${user.bio && html`<p>${user.bio}</p>`}
      <p class="hint">打开 Wenlo交友，看 Ta 的动态，关注 Ta。</p>`,
    appLink('person', user.waste_id),
  )
}

function crowd(db: Database, session_code = '') {
  const number = Number(session_code) || 0
  const group = groupInfo(db, number)
  if (!group) return missing('这个群聊已经解散')
  return page(
    `${group.crowd_name}的群二维码`,
    html`${head(group.crowd_logo, group.crowd_name, `${group.crowd_user_number}位成员`)}
      <p>${group.crowd_describe}</p>
      <p class="hint">打开 Wenlo交友，就能加入群聊。</p>`,
    appLink('group', number),
  )
}

/** `classify` 0: a post. 6: a short video, or with `type` 4 a message on the map. */
function article(db: Database, { article_id, uid, classify, type }: Record<string, string>) {
  const id = Number(article_id) || 0
  const sharer = userByNumber(db, Number(uid))
  if (classify === '0') return post(db, id, sharer)
  if (classify === '6') return type === '4' ? mapMessage(db, id, sharer) : video(db, id, sharer)
  return person(db, uid)
}

function post(db: Database, id: number, sharer?: User) {
  const found = publicPost(db, id)
  const link = appLink('post', id)
  if (!found) return unseen(db, articles, id, sharer, link)
  const { author, article } = found
  return page(
    `${nameOf(author)}的说说`,
    html`${headOf(author, article.city)}
      <p class="text">${textOf(article.describe)}</p>
      ${article.pic.map(medium)}
      <p class="hint">打开 Wenlo交友，给 Ta 点赞、留言，看更多有趣的人。</p>`,
    link,
  )
}

function video(db: Database, id: number, sharer?: User) {
  const found = publicVideo(db, id)
  const link = appLink('video', id)
  if (!found) return unseen(db, videos, id, sharer, link)
  const { author, video } = found
  const { title, describe, cover_url, video_image_url } = video
  return page(
    title || `${nameOf(author)}的视频`,
    html`${headOf(author, '')}
      <h2>${title}</h2>
      <p class="text">${describe}</p>
      <img class="cover" src="${addressOf(cover_url || video_image_url, '')}" alt="" />
      <p class="hint">打开 Wenlo交友，观看这个视频。</p>`,
    link,
  )
}

/** The map shows where its user is, so no link opens it: the app shows who has written the message. */
function mapMessage(db: Database, id: number, sharer?: User) {
  const found = publicMessage(db, id)
  if (!found) return unseen(db, map_messages, id, sharer)
  const { author, message } = found
  return page(
    message.title,
    html`${headOf(author, message.title)}
      <p class="text">${message.describe}</p>
      ${message.pic.map(medium)}
      <p class="hint">打开 Wenlo交友，认识 Ta，也可以在“地图聊”里找到 Ta。</p>`,
    appLink('person', author.waste_id),
  )
}

/** What is gone, or not for everybody: the app knows who is asking. */
function unseen(
  db: Database,
  table: typeof articles | typeof videos | typeof map_messages,
  id: number,
  sharer?: User,
  link?: string,
) {
  if (!sharer || !countOf(db, table, eq(table.id, id))) return missing('内容不存在或已被删除')
  return page(
    `${nameOf(sharer)}的分享`,
    html`${headOf(sharer, `ID ${sharer.waste_id}`)}
      <p class="hint">${nameOf(sharer)} 想和你分享一条内容，打开 Wenlo交友 才能看到。</p>`,
    link ?? appLink('person', sharer.waste_id),
  )
}

const missing = (text: string) => page(text, html`<p class="hint">${text}</p>`, '/', 404)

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

/** `link` opens in the app what the page tells of. */
async function page(title: string, body: Html, link: string, status = 200) {
  const content = html`<main>${body}</main>
    <a href="${link}">打开 Wenlo交友</a>`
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
  h2 { margin: 16px 0 0; font-size: 17px; }
  small { color: #636975; }
  p { text-align: center; }
  .text { text-align: left; white-space: pre-line; }
  main > img, video, audio { display: block; width: 100%; margin-top: 12px; border-radius: 12px; }
  .cover { max-height: 45vh; object-fit: cover; }
  .hint { margin: 20px 0 0; color: #636975; font-size: 14px; text-wrap: balance; }
  a {
    display: block; max-width: 400px; margin: 24px auto 0; color: #5b5fef; background: #fff; border-radius: 26px;
    font-weight: 600; line-height: 52px; text-align: center; text-decoration: none;
  }
`
