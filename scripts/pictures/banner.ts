import { headline, line } from './lettering'
import { rays, stops, svg } from './shapes'

/** Drawings with letters are kept so much larger than their units. */
export const sharpness = 1.5

export const shade = `<filter id="shade" x="-50%" y="-50%" width="200%" height="200%"><feGaussianBlur stdDeviation="9"/></filter>`

/** A coloured ground with beams that come from behind the things on it. */
export const ground = (width: number, height: number, colours: string[], [x, y]: [number, number]) =>
  `<defs><linearGradient id="ground" x2="1" y2="1">${stops(...colours)}</linearGradient>${shade}</defs>
  <rect width="${width}" height="${height}" fill="url(#ground)"/><g fill="#fff" opacity=".1">${rays(x, y, width)}</g>
  <circle cx="${x}" cy="${y}" r="${height * 0.42}" fill="#fff" opacity=".16"/>`

/** A slide of 690 by 280: words at the left, things around 520, 150. */
export const banner = (colours: string[], [title, below]: [string, string], ink: string, things: string) =>
  svg(
    690,
    280,
    `${ground(690, 280, colours, [520, 150])}
    <ellipse cx="520" cy="252" rx="120" ry="14" fill="${ink}" opacity=".5" filter="url(#shade)"/>${things}
    ${headline(44, 124, 58, title, '#fff', `stroke="${ink}" stroke-width="10" stroke-linejoin="round" paint-order="stroke"`)}
    <rect x="44" y="156" width="${below.length * 26 + 36}" height="48" rx="24" fill="#fff" opacity=".9"/>${line(62 + below.length * 13, 189, 26, below, ink, 'text-anchor="middle"')}`,
    sharpness,
  )
