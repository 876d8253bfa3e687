/*
 * Builds strings of SVG markup for landscape outlines and hands them back. Irregular shapes take
 * their measures from dice(seed), while the boat, tent, balloon and seated pair are fixed paths in
 * small units of their own, scaled to the size asked for. Trees, birds, boat, pair and grass take
 * their colour from the surroundings, by inherited fill or currentColor. The tent and the skyline
 * point at ids that filters defines, so a picture with either of them must contain filters too.
 */
import { dice } from './studio'

/** Dark shapes before a bright landscape. All measures are in the picture's own pixels. */

export function pine(x: number, foot: number, height: number, seed = x) {
  const { between } = dice(seed)
  const left: string[] = []
  const right: string[] = []
  // A height of 300 gives 19 tiers. The lowest ends 6% of the height above the foot, which leaves
  // a bit of trunk to see.
  const tiers = Math.round(9 + height / 30)
  for (let tier = 1; tier <= tiers; tier++) {
    const y = foot - height + (height * 0.94 * tier) / tiers
    const reach = (height * 0.2 * tier) / tiers
    left.push(
      `L${x - reach * between(0.75, 1.15)} ${y + between(0, 5)}L${x - reach * between(0.3, 0.5)} ${y - 2}`,
    )
    // Goes in at the front, inner point before outer, because the outline climbs this side from
    // the trunk back to the tip. Pushed like the left side, it would cross itself.
    right.unshift(
      `L${x + reach * between(0.3, 0.5)} ${y - 2}L${x + reach * between(0.75, 1.15)} ${y + between(0, 5)}`,
    )
  }
  const trunk = height * 0.012
  return `<path d="M${x} ${foot - height}${left.join('')}L${x - trunk} ${foot}L${x + trunk} ${foot}${right.join('')}z"/>`
}

/** Pines along a slope, taller towards the edge of the picture. */
export function pines(from: number, to: number, foot: number, height: number, seed: number) {
  const { between } = dice(seed)
  // One tree for each 5.5% of the height: 440 pixels at height 200 make 40 trees. The height must
  // be above zero, but from may lie to the right of to.
  const count = Math.round(Math.abs(to - from) / (height * 0.055))
  return Array.from({ length: count }, (_, index) => {
    // Runs from 0 at from to just under 1 near to, where trees keep about a quarter of the height.
    // So from has to be the end at the picture's edge.
    const way = index / count
    const x = from + (to - from) * way + between(-8, 8)
    return pine(x, foot + between(0, 14), height * (1 - 0.75 * way) * between(0.55, 1.15), seed * 100 + index)
  }).join('')
}

/**
 * Seven birds in a row to the right of x, each made of two equal arcs, one per wing.
 */
export function birds(x: number, y: number, size: number, seed = 1) {
  const { between } = dice(seed)
  return `<g fill="none" stroke="currentColor" stroke-width="${size * 0.13}" stroke-linecap="round">${Array.from(
    { length: 7 },
    (_, index) => {
      const span = size * between(0.6, 1.1)
      const at = [x + index * size * 1.7 * between(0.8, 1.2), y + between(-2.5, 2.5) * size]
      const dip = span * between(0.2, 0.5)
      return `<path d="M${at}q${span / 2} ${-dip * 1.6} ${span} 0q${span / 2} ${-dip * 1.6} ${span} 0"/>`
    },
  ).join('')}</g>`
}

/**
 * At size 100 the sail reaches 120 pixels above y and the hull 22 below it.
 */
export const sailboat = (x: number, y: number, size: number) => `
  <g transform="translate(${x} ${y}) scale(${size / 100})">
    <path d="M-46 0H52C48 16 38 22 28 22H-28C-38 20-44 12-46 0M4-8V-120C44-80 56-40 58-8zM-4-8V-104C-20-60-34-30-44-8z"/>
    <path opacity=".3" d="M-40 30H46L40 38H-32zM-30 46H40L30 52H-24zM-24 62H26L20 66H-14z"/>
  </g>`

export const palm = (x: number, foot: number, height: number, lean: number) => {
  const top = [x + lean, foot - height] as const
  const fronds = [-168, -140, -112, -84, -52, -24, 4, 28, 158]
    .map((angle, index) => {
      const long = height * (0.36 + (index % 3) * 0.05)
      const turn = (angle * Math.PI) / 180
      // Angles are in degrees with y pointing down, so -90 is straight up. Squeezing the height to
      // 0.6 and adding 0.42 of the length makes the tips hang.
      const [tipX, tipY] = [Math.cos(turn) * long, Math.sin(turn) * long * 0.6 + long * 0.42]
      const [bendX, bendY] = [Math.cos(turn) * long * 0.6, Math.sin(turn) * long * 0.75 - long * 0.08]
      const leaves = Array.from({ length: 30 }, (_, leaf) => {
        // Runs from 2/32 to 31/32, so leaves start a little away from the crown. The next two
        // lines are the point at t on the same curve that draws the stem, which keeps the leaves
        // attached to it.
        const t = (leaf + 2) / 32
        const px = 2 * (1 - t) * t * bendX + t * t * tipX
        const py = 2 * (1 - t) * t * bendY + t * t * tipY
        // Longest near the middle of the frond. The cap at 1 stops the sine from turning negative
        // at the last leaf, where t * 1.05 is about 1.02.
        const drop = long * 0.2 * Math.sin(Math.PI * Math.min(1, t * 1.05)) + 2
        return `M${px} ${py}q${tipX * 0.05 + 2} ${drop * 0.5} ${tipX * 0.09} ${drop}`
      }).join('')
      return `<path stroke-width="${height * 0.008}" d="M0 0Q${bendX} ${bendY} ${tipX} ${tipY}"/><path stroke-width="${height * 0.0062}" d="${leaves}"/>`
    })
    .join('')
  // The trunk uses the inherited fill and the fronds currentColor, so the surroundings must set
  // both alike. A pair such as top prints as two numbers with a comma, which paths and translate
  // accept.
  return `<path d="M${x - height * 0.025} ${foot}Q${x + lean * 0.1} ${foot - height * 0.5} ${top}L${top[0] + height * 0.02} ${top[1]}Q${x + lean * 0.2 + height * 0.03} ${foot - height * 0.5} ${x + height * 0.03} ${foot}z"/>
    <g transform="translate(${top})" fill="none" stroke="currentColor" stroke-linecap="round">${fronds}</g>`
}

/** Two people who sit side by side and look into the distance; 100 high. */
export const couple = (x: number, foot: number, height: number) => `
  <g transform="translate(${x} ${foot}) scale(${height / 100})">
    <path d="M-36-76a13 13 0 1 1 14 12C-8-60-2-48 0-34 4-54 14-64 26-68A12.500 12.500 0 1 1 40-66C54-60 60-42 62-20L66 0H-52C-52-30-50-58-34-64A13 13 0 0 1-36-76"/>
    <path d="M-38-82c0-12 20-16 26-2 2 8 2 22-2 30l-20 2c-6-8-4-20-4-30"/>
  </g>`

/**
 * The body is as wide as asked, but its glow on the ground reaches 1.9 times as far to each side.
 */
export const tent = (x: number, foot: number, width: number) => `
  <g transform="translate(${x} ${foot}) scale(${width / 200})">
    <ellipse cx="0" cy="6" rx="190" ry="26" fill="#ffb45e" opacity=".25" filter="url(#soft)"/>
    <path fill="url(#lamp)" d="M-100 4Q-60-60-8-104 50-60 100 4z"/>
    <path fill="#7a3b12" opacity=".55" d="M-8-104Q50-60 100 4H52Q30-50-8-104"/>
    <path fill="#fff3cf" opacity=".85" d="M-30 4Q-22-40-8-70 6-40 14 4z"/>
  </g>`

/**
 * Size 100 gives a balloon 112 wide and 160 high, basket included, with x and y inside the
 * envelope.
 */
export const airBalloon = (x: number, y: number, size: number, [light, deep]: [string, string]) => `
  <g transform="translate(${x} ${y}) scale(${size / 100})">
    <path fill="${light}" d="M0-70C34-70 56-46 56-16 56 14 28 36 12 60H-12C-28 36-56 14-56-16-56-46-34-70 0-70"/>
    <path fill="${deep}" d="M0-70C16-56 24-36 24-14 24 16 12 40 6 60H-6C-12 40-24 16-24-14-24-36-16-56 0-70M-22-66C-38-50-46-32-46-12-46 14-26 36-16 54-38 30-56 12-56-16-56-42-40-62-22-66M22-66C38-50 46-32 46-12 46 14 26 36 16 54 38 30 56 12 56-16 56-42 40-62 22-66"/>
    <path fill="#000" opacity=".18" d="M18-67C44-60 56-40 56-16 56 14 28 36 12 60H4C30 20 44-30 18-67"/>
    <path stroke="#5b4636" stroke-width="1.500" d="M-11 60-7 76M11 60 7 76"/>
    <path fill="#8a5a36" d="M-9 75H9L7 90H-7z"/>
  </g>`

/** Houses along the water with lit windows, and their light on the water below. */
export function skyline(width: number, foot: number, height: number, seed: number, wall = '#1b1f45') {
  const { between, pick } = dice(seed)
  let houses = ''
  // The back row comes first, fainter and taller, so the front row covers its lower part.
  for (const depth of [0, 1]) {
    for (let x = -10; x < width;) {
      const wide = between(24, 62)
      // Is 1 for a house at 0.4 of the width (back) or 0.62 (front) and falls off to both sides;
      // at 0.9 in the back row it is 0.35, the least that the next line allows.
      const middle = 1 - Math.abs((x + wide / 2) / width - (depth ? 0.62 : 0.4)) * 1.3
      const tall = height * between(0.25, 0.62) * Math.max(0.35, middle) * (depth ? 0.8 : 1.5)
      const top = foot - tall
      const roof = pick(['flat', 'flat', 'step', 'spire'])
      houses += `<g opacity="${depth ? 1 : 0.75}" fill="${wall}"><path d="M${x} ${foot}V${top}H${x + wide}V${foot}z"/>`
      // Roofs start one pixel inside the wall to leave no gap. The opacity is on the group, so
      // this overlap does not show.
      if (roof === 'step') houses += `<path d="M${x + wide * 0.2} ${top + 1}v-12h${wide * 0.6}v12z"/>`
      if (roof === 'spire')
        houses += `<path d="M${x + wide / 2 - 1.5} ${top + 1}v${-tall * 0.22}h3v${tall * 0.22}z"/>`
      houses += '</g>'
      const lamp = pick(['#ffd98a', '#ffe9b8', '#ffc46b', '#cfe4ff'])
      let windows = ''
      for (let wx = x + 5; wx < x + wide - 6; wx += 7)
        for (let wy = top + 8; wy < foot - 6; wy += 9)
          if (between(0, 1) < 0.42) windows += `M${wx} ${wy}h3.400v4.500h-3.400z`
      houses += `<path fill="${lamp}" opacity="${depth ? 0.95 : 0.5}" d="${windows}"/>`
      // Houses in the back may overlap by up to 8. The narrowest is 24 wide, so x still grows and
      // the loop ends.
      x += wide + (depth ? between(0, 14) : between(-8, 4))
    }
  }
  // Mirrors the town at the foot line, as y becomes twice the foot minus y: with the foot at 400,
  // a roof at 300 shows at 500.
  return `${houses}
    <g transform="translate(0 ${foot * 2}) scale(1 -1)" opacity=".5" filter="url(#ripple)">${houses}</g>`
}

/** Blades of grass along the lower edge. */
export function reeds(width: number, foot: number, height: number, seed: number) {
  const { between } = dice(seed)
  // One blade per 4 pixels of width. The last factor is 0.5 in the middle and 1 at the edges,
  // which leaves the view open.
  return `<path d="${Array.from({ length: Math.round(width / 4) }, () => {
    const x = between(-10, width + 10)
    const tall = height * between(0.3, 1) * (0.5 + Math.abs(x / width - 0.5))
    const lean = between(-0.35, 0.35) * tall
    const thick = between(1, 2.6)
    return `M${x - thick} ${foot}Q${x} ${foot - tall * 0.6} ${x + lean} ${foot - tall}Q${x + thick * 2} ${foot - tall * 0.5} ${x + thick} ${foot}z`
  }).join('')}"/>`
}

/**
 * The ripple noise changes slowly across and quickly downwards, so reflections break into flat,
 * wide waves.
 */
export const filters = `<defs>
  <filter id="soft" x="-50%" y="-50%" width="200%" height="200%"><feGaussianBlur stdDeviation="14"/></filter>
  <filter id="ripple" x="0" width="100%" y="-10%" height="120%">
    <feTurbulence type="fractalNoise" baseFrequency=".012 .16" numOctaves="2" seed="4"/>
    <feDisplacementMap in="SourceGraphic" scale="26" xChannelSelector="R" yChannelSelector="G"/>
    <feGaussianBlur stdDeviation="1.200 3"/>
  </filter>
  <radialGradient id="lamp" cx=".45" cy=".85" r=".8"><stop stop-color="#ffe9a8"/><stop offset=".5" stop-color="#ff9d3c"/><stop offset="1" stop-color="#b8481d"/></radialGradient>
</defs>`
