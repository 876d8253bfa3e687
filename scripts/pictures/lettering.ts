import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname, join } from 'node:path'

const require = createRequire(import.meta.url)

/** The fonts come in many small files; these are the rules of those that hold a text's characters. */
export function fontFor(text: string, font = 'zcool-kuaile') {
  const sheet = require.resolve(`@fontsource/${font}/400.css`)
  const holds = (range: string) => {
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
