import { readdirSync } from 'node:fs'
import { expect, it } from 'vitest'
import { documents } from './documents'

it('shows every document, with links that lead to others', async () => {
  const sources = readdirSync('server/documents', { recursive: true, encoding: 'utf8' })
  const pages = sources.filter((file) => file.endsWith('.md')).map((file) => file.replace(/md$/, 'html'))
  const broken: string[] = []
  for (const page of pages) {
    const html = await (await documents.request(`/${page}`)).text()
    for (const [, link] of html.matchAll(/<a href="([^"]+)"/g)) {
      const { pathname } = new URL(link!, `http://x/${page}`)
      if (!pages.includes(pathname.slice(1))) broken.push(`${page}: ${link}`)
    }
  }
  expect(pages.length).toBeGreaterThan(0)
  expect(broken).toEqual([])
})

it.each(['/policy/missing.html', '/policy/../../app.html', '/policy/%2e%2e/%2e%2e/app.html'])(
  'finds nothing at %s',
  async (address) => expect((await documents.request(address)).status).toBe(404),
)
