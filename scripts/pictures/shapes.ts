import { emoji, icon } from './emoji'

/** What several drawings are put together from. */

/** A drawing in its own units. Those with small letters are kept larger than that, for sharp screens. */
export const svg = (width: number, height: number, body: string, sharpness = 1) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${width * sharpness}" height="${height * sharpness}" viewBox="0 0 ${width} ${height}">${body}</svg>`

export const at = (x: number, y: number, body: string, turn = 0) =>
  `<g transform="translate(${x} ${y})${turn ? ` rotate(${turn})` : ''}">${body}</g>`

/** A thing by its middle, slightly turned if wanted. */
export const thing = (name: string, x: number, y: number, size: number, turn = 0) =>
  at(x, y, `<g transform="translate(${-size / 2} ${-size / 2})">${emoji(name, size)}</g>`, turn)

export const stops = (...colours: string[]) =>
  colours
    .map((colour, index) => `<stop offset="${index / (colours.length - 1)}" stop-color="${colour}"/>`)
    .join('')

export const twinkle = (x: number, y: number, size: number, colour = '#fff', opacity = 1) =>
  `<path transform="translate(${x} ${y}) scale(${size})" fill="${colour}" opacity="${opacity}" d="M0-1Q.12-.12 1 0 .12.12 0 1-.12.12-1 0-.12-.12 0-1"/>`

/** Beams that run out from a point. */
export const rays = (x: number, y: number, length: number, count = 16) =>
  `<path transform="translate(${x} ${y})" d="${Array.from({ length: count }, (_, index) => {
    const edge = (turn: number) => {
      const angle = ((index + turn) / count) * 2 * Math.PI
      return `${(Math.cos(angle) * length).toFixed(1)} ${(Math.sin(angle) * length).toFixed(1)}`
    }
    return `M0 0L${edge(0)}L${edge(0.5)}z`
  }).join('')}"/>`

/** The coin that people pay with, by its middle. */
export const coin = (x: number, y: number, size: number, turn = 0) =>
  at(
    x,
    y,
    `<defs><linearGradient id="rim" x2="0.5" y2="1"><stop stop-color="#ffe08a"/><stop offset="1" stop-color="#f09a1a"/></linearGradient>
    <linearGradient id="face" x2="0.5" y2="1"><stop stop-color="#ffc93f"/><stop offset="1" stop-color="#ffdf86"/></linearGradient></defs>
    <circle r="${size * 0.48}" fill="url(#rim)"/><circle r="${size * 0.38}" fill="url(#face)"/>
    ${at(size * -0.28, size * -0.3, icon('mingcute', 'star-fill', size * 0.56, '#e8860c'))}`,
    turn,
  )

/** A bag of these coins. */
export const purse = (x: number, y: number, size: number) =>
  thing('money-bag', x, y, size) + coin(x, y + size * 0.17, size * 0.42)
