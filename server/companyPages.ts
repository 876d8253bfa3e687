/*
 * Serves two public web pages, which are put together anew for each request. Both hand their body
 * to page, which adds the link into the app and the footer, and htmlPage makes a document of it
 * with the shared style. Only the brochure reads the database: its ucode may name an inviter, who
 * then appears in two sections and decides where the link leads. Text put into an html template is
 * escaped, and nested templates are taken as they are. raw goes round the escaping, so it is kept
 * for the QR code and the script, neither of which contains text that a user wrote.
 */
import { Hono } from 'hono'
import { html, raw } from 'hono/html'
import { encodeQR } from 'qr'
import { appLink } from '#contract/appLinks'
import type { Database } from './database'
import { type Html, htmlPage } from './htmlPage'
import { addressOf } from './media/addresses'
import { nameOf, userByNumber } from './rules/account/accounts'
import { originOf } from './thisMachine'

/** What the company shows of itself: who it is, and the brochure by which users find partners. */
export const companyPages = (db: Database) =>
  new Hono()
    .get('/newwap/index.html', (c) => c.html(about()))
    .get('/ppt/index.html', (c) => c.html(brochure(db, originOf(c), c.req.query('ucode'))))

/**
 * Takes the bare name of a file: "hot-pot" becomes /assets/pictures/hot-pot.jpg. The headers put
 * the result into a CSS url() without quotes, so a name with spaces or brackets would break the
 * picture there.
 */
const picture = (name: string) => `/assets/pictures/${name}.jpg`

/**
 * Gives a list item, so it belongs into a list with the class "cards", which lays the items out in
 * two columns. The alt text is empty because the heading below already says what the picture
 * stands for.
 */
const card = (name: string, title: string, text: string) =>
  html`<li>
    <img src="${picture(name)}" alt="" />
    <h3>${title}</h3>
    <p>${text}</p>
  </li>`

/** `link` leads into the app, which shows these pages, too: there it would open inside itself. */
const page = (title: string, body: Html, link = '/') =>
  htmlPage(
    title,
    style,
    html`${body}
      <a id="open" href="${link}">打开 Wenlo交友</a>
      <script>
        if (self !== top) document.getElementById('open').remove()
      </script>
      <footer>
        © Korvany网络科技 保留所有权利<br />
        <a href="mailto:service@korvany.example">service@korvany.example</a>
      </footer>`,
  )

/**
 * Needs neither the database nor the request, so every visitor gets the same page, with the link
 * left at its default "/". Like style further down, it is a constant that is defined after the
 * code that uses it. That works because the routes call it only when a request comes in, long
 * after the module has loaded.
 */
const about = () =>
  page(
    'Korvany网络科技',
    html`<header style="--picture: url(${picture('air-balloons')})">
        <small>Korvany网络科技有限公司</small>
        <h1>让聊得来的人，<br />早一点遇见</h1>
      </header>
      <main>
        <section>
          <h2>我们在做什么</h2>
          <p>
            Korvany
            是一家做社交产品的网络科技公司。我们相信，好的关系不是刷出来的，而是聊出来的：一首歌、一局游戏、一段深夜的语音，都可以是开始。
          </p>
        </section>
        <section>
          <h2>我们的产品：Wenlo交友</h2>
          <ul class="cards">
            ${card('friday-night', '语音室', '唱歌、闲聊、听故事，推门就能进。')}
            ${card('game-on', '游戏搭子', '按游戏和段位，找到合拍的队友。')}
            ${card('bubble-tea', '广场', '分享日常，认识同城的有趣朋友。')}
            ${card('coffee-break', '私聊与群聊', '文字、语音和小礼物，慢慢熟悉。')}
          </ul>
        </section>
        <section>
          <h2>我们在意的事</h2>
          <dl>
            <dt>安全</dt>
            <dd>举报有人看，骚扰有人管，青少年有专门的保护模式。</dd>
            <dt>真诚</dt>
            <dd>资料由自己填写，是否认证由你决定。</dd>
            <dt>尊重</dt>
            <dd>谁能看到你的动态、城市和名片，都由你决定。</dd>
          </dl>
        </section>
        <section>
          <h2>联系我们</h2>
          <p>
            合作、媒体和招聘，请写信到 service@korvany.example。产品建议请在应用的“帮助与反馈”里告诉我们。
          </p>
        </section>
      </main>`,
  )

/** A link as a QR code. */
const codeOf = ({ href }: URL) =>
  html`<div class="code">${raw(encodeQR(href, 'svg', { ecc: 'medium', border: 2 }))}</div>`

/** The app talks with it through a port, see `app/pages/service/hehuoren.vue`. Elsewhere it simply goes on. */
const script = `
  let app
  addEventListener('message', ({ ports }) => {
    app = ports[0]
    app.onmessage = ({ data }) => data.action === 'confirm' && data.result && showSteps()
  }, { once: true })
  const steps = document.getElementById('steps')
  function showSteps() {
    steps.hidden = false
    steps.scrollIntoView({ behavior: 'smooth' })
  }
  document.getElementById('join').onclick = () => {
    if (!app) return showSteps()
    app.postMessage({ type: 'confirm', content: '你是否已满十八周岁，并愿意完成实名认证？' })
  }
`

function brochure(db: Database, origin: string, ucode = '') {
  // A missing ucode counts as 0, and one that is no number as NaN. Where nobody is found, both
  // sections about the inviter vanish, as the template writes nothing for undefined.
  const inviter = userByNumber(db, Number(ucode))
  // The last argument is undefined when there is no inviter, and only then does the default "/" of
  // page apply. A null would not bring it in.
  return page(
    'Wenlo交友诚邀合伙人',
    html`<header style="--picture: url(${picture('city-evening')})">
        <small>Wenlo交友 · 合伙人计划</small>
        <h1>把你的城市，<br />变成朋友们的客厅</h1>
      </header>
      <main>
        ${
          inviter &&
          html`<section class="inviter">
            <img src="${addressOf(inviter.avatar, '')}" alt="" />
            <p><strong>${nameOf(inviter)}</strong><br />邀请你一起来做这件有意思的事</p>
          </section>`
        }
        <section>
          <h2>两种方式，一起成长</h2>
          <ul class="cards">
            ${card('birthday', '推荐好友', '把聊得来的人带进来。目前没有推荐收益，也不收任何费用。')}
            ${card('hot-pot', '城市合伙人', '组织线下活动，经营本城的语音室和群聊，分享本城的收入。')}
          </ul>
        </section>
        <section>
          <h2>你会得到</h2>
          <dl>
            <dt>经费</dt>
            <dd>活动经费和宣传素材，由我们准备。</dd>
            <dt>分成</dt>
            <dd>本城活动和服务收入的分成，比例写在双方签署的协议里。</dd>
            <dt>伙伴</dt>
            <dd>其他城市的合伙人，和随时能找到的工作人员。</dd>
          </dl>
        </section>
        <section>
          <button id="join">我想成为城市合伙人</button>
          <ol id="steps" hidden>
            <li>在 Wenlo交友 打开“我的”，完成实名认证。</li>
            <li>在“帮助与反馈”提交建议，标题写“城市代理”和城市名称。</li>
            <li>写下你想办的第一场活动，结果会通过系统通知告诉你。</li>
          </ol>
          <p class="note">申请和成为合伙人都不需要交钱。任何人以此收费，请立即举报。</p>
        </section>
        ${
          inviter &&
          html`<section class="code">
            <h2>从认识${nameOf(inviter)}开始</h2>
            ${codeOf(new URL(`/share.html?ucode=${inviter.waste_id}&type=common`, origin))}
            <p>这是 ${nameOf(inviter)} 的分享码。身边的朋友用 Wenlo交友 的“扫一扫”扫描，就能关注 Ta。</p>
          </section>`
        }
      </main>
      <script>
        ${raw(script)}
      </script>`,
    inviter && appLink('person', inviter.waste_id),
  )
}

/**
 * The header takes its picture from --picture, which each page sets on the element itself. Its
 * side padding lines the text up with the 608 pixels inside main: in a window of 1000 pixels, 500
 * - 304 = 196, and main begins at 180 with 16 of padding. On a narrow phone the 24 pixels win.
 * main is pulled 28 pixels up over the header, whose bottom padding of 52 keeps the heading clear
 * of it. The numbers of the steps are drawn by a counter, as lists have their own markers turned
 * off.
 */
const style = `
  body {
    margin: 0; color: #33343d; background: #f6f6fb;
    font: 15px/1.75 system-ui, "PingFang SC", "Noto Sans SC", sans-serif; overflow-wrap: anywhere;
    text-size-adjust: 100%;
  }
  header {
    display: flex; flex-direction: column; justify-content: end; min-height: 300px; color: #fff;
    padding: 28px max(24px, 50% - 304px) 52px;
    background: linear-gradient(rgb(30 20 80 / 5%), rgb(30 20 80 / 72%)), var(--picture) center / cover;
  }
  header small { font-size: 13px; letter-spacing: 1px; }
  h1 { margin: 8px 0 0; font-size: 30px; line-height: 1.35; }
  main { position: relative; max-width: 640px; margin: -28px auto 0; padding: 0 16px; }
  section { margin-bottom: 14px; padding: 20px; background: #fff; border-radius: 20px; }
  h2 { margin: 0 0 10px; color: #17181f; font-size: 19px; }
  p { margin: 0; }
  ul, ol, dl { margin: 0; padding: 0; list-style: none; }
  .cards { display: grid; grid-template-columns: 1fr 1fr; gap: 16px 12px; }
  .cards img { display: block; width: 100%; aspect-ratio: 4 / 3; object-fit: cover; border-radius: 14px; }
  .cards h3 { margin: 8px 0 2px; color: #17181f; font-size: 16px; }
  .cards p { font-size: 13px; line-height: 1.6; color: #636975; }
  dl { display: grid; grid-template-columns: auto 1fr; gap: 12px 14px; }
  dt { align-self: start; padding: 0 10px; color: #5b5fef; background: #eeefff; border-radius: 13px; font-weight: 600; }
  dd { margin: 0; }
  .inviter { display: flex; gap: 14px; align-items: center; }
  .inviter img { width: 56px; height: 56px; border-radius: 50%; }
  button {
    width: 100%; padding: 0; color: #fff; background: linear-gradient(90deg, #6a6df3, #9a5bf0); border: 0;
    border-radius: 25px; font: inherit; font-size: 17px; font-weight: 600; line-height: 50px; cursor: pointer;
  }
  ol { margin-top: 16px; counter-reset: step; }
  ol li { position: relative; padding: 0 0 10px 36px; counter-increment: step; }
  ol li::before {
    position: absolute; left: 0; width: 25px; color: #fff; background: #f59a0c; border-radius: 50%;
    content: counter(step); line-height: 25px; text-align: center;
  }
  .note { margin-top: 12px; color: #8a8c99; font-size: 13px; text-align: center; text-wrap: balance; }
  .code { text-align: center; }
  .code svg { display: block; width: 180px; margin: 0 auto; }
  .code p { color: #636975; font-size: 13px; text-wrap: balance; }
  #open {
    display: block; width: min(608px, 100% - 32px); margin: 20px auto 0; color: #5b5fef; background: #fff; border-radius: 25px;
    font-size: 17px; font-weight: 600; line-height: 50px; text-align: center; text-decoration: none;
  }
  footer { padding: 14px 20px calc(32px + env(safe-area-inset-bottom)); color: #8a8c99; font-size: 12px; text-align: center; }
  footer a { color: inherit; }
`
