import { readFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import { Hono } from 'hono'
import { raw } from 'hono/html'
import { marked } from 'marked'
import { htmlPage } from './htmlPage'

const folder = fileURLToPath(new URL('documents', import.meta.url))

/** Agreements, rules and guides: `/policy/norm/user-norm.html` shows `documents/policy/norm/user-norm.md`. */
export const documents = new Hono().get('/:path{(policy|operation)/[\\w/-]+[.]html}', async (c, next) => {
  const file = c.req.param('path').replace(/html$/, 'md')
  const source = await readFile(`${folder}/${file}`, 'utf8').catch(() => undefined)
  if (!source) return next()
  const title = source.match(/^# (.+)/)?.[1] ?? ''
  return c.html(htmlPage(title, style, raw(await marked(source))))
})

const style = `
  body {
    max-width: 40em; margin: 0 auto; padding: 20px 20px calc(40px + env(safe-area-inset-bottom));
    color: #33343d; background: #fff; font: 16px/1.75 system-ui, "PingFang SC", "Noto Sans SC", sans-serif;
    overflow-wrap: anywhere; text-size-adjust: 100%;
  }
  h1 { margin: 8px 0 4px; color: #17181f; font-size: 24px; line-height: 1.35; }
  h2 { margin: 32px 0 8px; color: #17181f; font-size: 18px; line-height: 1.5; }
  h1 + p { margin-top: 0; color: #8a8c99; font-size: 13px; }
  p, ul, ol { margin: 10px 0; }
  ul, ol { padding-left: 1.4em; }
  li { margin: 6px 0; }
  li::marker { color: #8a8c99; }
  strong { color: #17181f; }
  a { color: #4a53e0; text-decoration: none; }
  blockquote { margin: 16px 0; padding: 10px 14px; border-radius: 10px; background: #f4f5fb; }
  blockquote p { margin: 0; }
  table { width: 100%; margin: 14px 0; border-collapse: collapse; font-size: 14px; line-height: 1.6; }
  th, td { padding: 9px 8px; border-bottom: 1px solid #ecedf3; text-align: left; vertical-align: top; }
  th { color: #8a8c99; font-weight: 500; white-space: nowrap; }
`
