/** What shops write onto some of their pictures: a flag at the upper left, or a seal at the upper right. */

export const flag = (words: string) =>
  `<path fill="#f5364b" d="M0 0h${words.length * 38 + 44}l-26 66H0z"/><text x="16" y="46" font-size="36" fill="#fff">${words}</text>`

export function seal(words: string) {
  const half = Math.ceil(words.length / 2)
  const lines = words.length > 3 ? [words.slice(0, half), words.slice(half)] : [words]
  const letters = lines.map(
    (line, at) =>
      `<text x="516" y="${96 + (at - (lines.length - 1) / 2) * 38}" font-size="${line.length > 2 ? 30 : 36}">${line}</text>`,
  )
  return `<g transform="rotate(-8 516 84)" fill="#fff" text-anchor="middle"><circle cx="516" cy="84" r="66" fill="#ff4a3d"/>
    <circle cx="516" cy="84" r="58" fill="none" stroke="#ffe3a3" stroke-width="3"/>${letters.join('')}</g>`
}
