/*
 * Embeds in a picture's markup the fonts its text needs. `lettered` collects the characters, then
 * `fontFor` picks the font rules that cover them and inlines their files. `headline` and `line`
 * write text in the two weights that `lettered` loads, 900 and 500.
 */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'

const require = createRequire(import.meta.url)

/** The fonts come in many small files; these are the rules of those that hold a text's characters. */
export function fontFor(text: string, font = 'zcool-kuaile', weight = 400) {
  const sheet = require.resolve(`@fontsource/${font}/${weight}.css`)
  const holds = (range: string) => {
    // A lone code counts as a range of one: `4e00-4eff` gives both ends, while `30` gives 0x30
    // twice.
    const [from, to = from] = range.split('-').map((code) => parseInt(code, 16)) as [number, number?]
    return [...text].some(
      (character) => character.codePointAt(0)! >= from && character.codePointAt(0)! <= to!,
    )
  }
  return readFileSync(sheet, 'utf8')
    .match(/@font-face {[^}]+}/g)!
    .filter((rule) => /unicode-range: ([^;]+)/.exec(rule)![1]!.replace(/U\+/g, '').split(',').some(holds))
    .map((rule) =>
      rule.replace(/url\(([^)]+woff2)\)/, (_, file: string) => {
        const data = readFileSync(join(dirname(sheet), file), 'base64')
        return `url(data:font/woff2;base64,${data})`
      }),
    )
    .join('')
}

/** Letters of a picture that goes through `lettered`: headlines are heavy, the lines under them lighter. */
export const headline = (x: number, y: number, size: number, text: string, fill = '#fff', more = '') =>
  `<text x="${x}" y="${y}" font-size="${size}" font-weight="900" fill="${fill}" ${more}>${text}</text>`

export const line = (x: number, y: number, size: number, text: string, fill = '#fff', more = '') =>
  `<text x="${x}" y="${y}" font-size="${size}" font-weight="500" fill="${fill}" ${more}>${text}</text>`

export function lettered(markup: string) {
  // Only text between tags counts, so wording kept in an attribute brings no font with it.
  const text = markup.replace(/<[^>]+>/g, '')
  const fonts = [500, 900].map((weight) => fontFor(text, 'noto-sans-sc', weight)).join('')
  return `<style>${fonts} text { font-family: 'Noto Sans SC' }</style>${markup}`
}
