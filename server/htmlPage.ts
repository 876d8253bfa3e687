import { html, raw } from 'hono/html'

export type Html = ReturnType<typeof html>

/** A page that needs no script: whatever is put in with `html` is text, not markup. */
export const htmlPage = (title: string, style: string, body: Html) =>
  html`<!doctype html>
    <html lang="zh-Hans">
      <head>
        <meta charset="utf-8" />
        <meta name="viewport" content="width=device-width, initial-scale=1" />
        <link rel="icon" href="/assets/wenlo/common/wenlologo.png" />
        <title>${title}</title>
        <style>
          ${raw(style)}
        </style>
      </head>
      <body>
        ${body}
      </body>
    </html>`
