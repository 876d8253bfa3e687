/** Draws the badges of levels and the logos and cards of games: `npx tsx scripts/make-badges.ts`. */
import { mkdirSync, writeFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { dirname } from 'node:path'
import { fileURLToPath } from 'node:url'
import { ladders } from '../server/rules/people/levels'
import { sampleGames } from '../server/seed/games'

const { icons } = createRequire(import.meta.url)('@iconify-json/mingcute/icons.json') as {
  icons: Record<string, { body: string }>
}

/** The shapes of an icon in white, `size` large. The first path of this set's two-path icons only frames them. */
function shape(icon: string, size: number, x: number, y = x) {
  // Keeps the path tags whose first attribute is the currentColor fill and drops the rest. If none
  // is found, match gives null and the join throws, so an icon without such a path stops the
  // script.
  const paths = icons[icon]!.body.match(/<path fill="currentColor"[^>]*>/g)!.join('')
  // The icons are drawn on a grid of 24, so a size of 60 scales by 2.5. The shift stands before
  // the scale, which keeps x and y in units of the badge.
  return `<g transform="translate(${x} ${y})scale(${size / 24})">${paths.replaceAll('currentColor', '#fff')}</g>`
}

/**
 * The path starts with a slash and is resolved from this script, not from the working directory.
 * The bodies refer to the gradient as url(#a), so its id and their fills have to change together.
 */
function write(path: string, box: string, [light, deep]: string[], body: string) {
  const file = fileURLToPath(new URL(`../server${path}`, import.meta.url))
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(
    file,
    `<svg xmlns="http://www.w3.org/2000/svg" ${box}><defs><linearGradient id="a" x2="1" y2="1"><stop stop-color="#${light}"/><stop offset="1" stop-color="#${deep}"/></linearGradient></defs>${body}</svg>\n`,
  )
}

const font = 'PingFang SC,Noto Sans SC,Noto Sans CJK SC,Microsoft YaHei,sans-serif'

/** The icon of each ladder, and the two colours of each of its steps. */
const looks: Record<keyof typeof ladders, { icon: string; colours: string }> = {
  common: {
    icon: 'star-fill',
    colours:
      '8fc7a6-5fae86 7fc4e8-4a9bd8 7d9bff-5b6fef a98bff-7d55e8 ff9ac0-e85a95 ffb36b-f07f2e ffd35c-e8961e',
  },
  chatroom: {
    icon: 'vip-2-fill',
    colours:
      '9fb59a-6f8a6b b9a38a-8c7355 a9b8cc-7488a5 e8c27a-c48f35 c79bf0-8f55d0 ff8f8f-d64545 3d3a66-16142e',
  },
  liveroom: {
    icon: 'safe-shield-fill',
    colours: 'd9a27a-a86a3d b8c4d3-8393a9 f5cf6b-d19a22 9fd8e0-4f9dae a6b8ff-5f76f0',
  },
}

for (const [name, { icon, colours }] of Object.entries(looks)) {
  const steps = colours.split(' ').map((pair) => pair.split('-'))
  // Levels take their colours by position: a ladder with more levels than pairs fails in write,
  // where the missing pair can't be taken apart.
  for (const [i, { title, level_sign, level_logo }] of ladders[name as keyof typeof ladders].entries()) {
    // Counts 11 units a character, the same as the font size, and textLength makes the text fill
    // exactly that, whatever font is found. A title of four characters gets 44 units in a pill of
    // 70: 20 before the text and 6 behind it.
    const length = title.length * 11
    const pill = `<rect width="${length + 26}" height="20" rx="10" fill="url(#a)"/>`
    const text = `<text x="20" y="14.2" fill="#fff" font-family="${font}" font-size="11" textLength="${length}">${title}</text>`
    write(level_sign, `width="${length + 26}" height="20"`, steps[i]!, pill + shape(icon, 13, 4, 3.5) + text)

    const coin = '<circle cx="48" cy="48" r="46" fill="url(#a)"/>'
    const ring = '<circle cx="48" cy="48" r="37" fill="none" stroke="#fff" stroke-width="2" opacity=".6"/>'
    // 21 + 54 + 21 makes 96, which centres the icon on the coin.
    write(level_logo, 'viewBox="0 0 96 96"', steps[i]!, coin + ring + shape(icon, 54, 21))
  }
}

const gameLooks: Record<string, [icon: string, colours: string]> = {
  battle: ['sword-fill', '7d8bff-3b3fb8'],
  island: ['target-fill', 'f0b35a-b8691e'],
  hoops: ['basketball-fill', 'ff9a6b-d9482b'],
  racing: ['car-3-fill', '5fd0e0-1f7fb0'],
  pets: ['paw-fill', 'ffabc8-e8608f'],
  wolves: ['moon-stars-fill', '6f63a8-2a2350'],
  chess: ['chess-fill', '7fcfa5-2f8f63'],
}

for (const { picture } of sampleGames) {
  const [icon, colours] = gameLooks[picture]!
  const steps = colours.split('-')
  const square = '<rect width="96" height="96" rx="24" fill="url(#a)"/>'
  write(`/assets/games/${picture}.svg`, 'viewBox="0 0 96 96"', steps, square + shape(icon, 60, 18))

  const ground = '<path fill="url(#a)" d="M0 0h690v440H0z"/>'
  const waves =
    '<path fill="#fff" opacity=".08" d="M0 300q170-90 345 0t345 0v140H0z"/><path fill="#fff" opacity=".08" d="M0 360q170 90 345 0t345 0v80H0z"/>'
  // The icon reaches from 390 to 720, so the edge of the card at 690 cuts it off.
  const mark = `<g opacity=".16">${shape(icon, 330, 390, 50)}</g>`
  write(`/assets/games/${picture}-card.svg`, 'viewBox="0 0 690 440"', steps, ground + waves + mark)
}
