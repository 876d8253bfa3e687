import { htmlDecodeByRegExp, htmlEncodeByRegExp } from '#contract/escaped'
import { expect, it } from 'vitest'
import { htmlToNodes, textOf, type RichNode } from './richText'

/** Nodes as markup again, to compare them at a glance. */
const shown = (nodes: RichNode[]): string =>
  nodes
    .map((node) => {
      if (typeof node === 'string') return node
      const attributes = Object.entries(node.attributes).map(([name, value]) => ` ${name}="${value}"`)
      return `<${node.tag}${attributes.join('')}>${shown(node.children)}</${node.tag}>`
    })
    .join('')

it.each([
  ['<p>你好<strong>呀</strong></p>', '<p>你好<strong>呀</strong></p>'],
  ['<img src=x onerror=alert(1)>', ''],
  ['<p>海<img src="https://a.cn/who-reads.gif"></p>', '<p>海</p>'],
  ['<a href="javascript:alert(1)" onclick="alert(1)">点我</a>', '<a>点我</a>'],
  ['<a href=" JAVASCRIPT:alert(1)">点我</a>', '<a>点我</a>'],
  [
    '<a id="talk1" href="/pages/publish/topic?id=1">#海#</a>',
    '<a id="talk1" href="/pages/publish/topic?id=1">#海#</a>',
  ],
  [
    '<a href="https://b.cn">看<b>https://a</b>.cn/1</a>',
    '<a href="https://a.cn/1">看<b>https://a</b>.cn/1</a>',
  ],
  ['<a href="https://b.cn">a.com</a>', '<a href="https://a.com">a.com</a>'],
  ['<a href="https://b.cn">登录a.com.cn。</a>', '<a href="https://a.com.cn">登录a.com.cn。</a>'],
  ['<a href="https://b.cn">我的主页</a>', '<a href="https://b.cn">我的主页</a>'],
  ['<a href="https://b.cn">\u202Emoc.a</a>', '<a>\u202Emoc.a</a>'],
  ['<a href="/pages/common/readagree?url=https://a.cn">登录</a>', '<a>登录</a>'],
  ['好<script>alert(1)</script><svg><a href="javascript:alert(1)">！</a></svg>', '好'],
  ['<marquee><b>字</b></marquee>', '<b>字</b>'],
  [
    '<span style="color:#25d1d0;position:fixed;background:url(//a.cn)">色</span>',
    '<span style="color:#25d1d0;">色</span>',
  ],
])('draws only what is allowed of %s', (html, expected) => {
  expect(shown(htmlToNodes(html))).toBe(expected)
})

it('shows typed markup as the characters that were typed', () => {
  const typed = '<img src=x onerror=alert(1)> & "&lt;"'
  const editor = document.createElement('p')
  editor.textContent = typed
  const stored = htmlEncodeByRegExp(editor.outerHTML)
  expect(stored).not.toMatch(/[<>"'\s]/)
  expect(textOf(htmlToNodes(htmlDecodeByRegExp(stored)))).toBe(typed)
})
