import { dice } from '../studio'
import { type Actor, type Pose, stage } from './animation'

// What gifts do on the stage. Each answers actors for `keepAnimation`.

const { width, height } = stage
const middle = { x: width / 2, y: height * 0.44 }
const around = 2 * Math.PI

/** How far a time has come between two moments, from 0 to 1. */
export const part = (time: number, from: number, to: number) =>
  Math.min(1, Math.max(0, (time - from) / (to - from)))

const soft = (t: number) => t * t * (3 - 2 * t)
/** Shoots a little beyond its end before it comes to rest. */
const springy = (t: number) => 1 + 2.7 * (t - 1) ** 3 + 1.7 * (t - 1) ** 2

const star = 'M0-40C4-10 10-4 40 0C10 4 4 10 0 40C-4 10-10 4-40 0C-10-4-4-10 0-40Z'
const petal = 'M0-26C18-22 24 2 0 26C-24 2-18-22 0-26Z'
const paper = 'M-12-8H12V8H-12Z'
const dot = 'M-9 0A9 9 0 1 0 9 0A9 9 0 1 0-9 0Z'

export const colors = {
  gold: ['ffd45e', 'ffb52e', 'fff0b8'],
  rose: ['ff5f7e', 'e8365c', 'ff93a8'],
  party: ['ff5f7e', 'ffc93c', '4fc3f7', '7ed957', 'b388ff'],
  sky: ['ffffff', '9fdcff', '6fc4ff'],
}

/** The gift itself: it springs up in the middle, sways and fades. */
export function appear(emoji: string, size = 440, sway = 0.06): Actor {
  return {
    look: { emoji, size },
    pose: (t) => ({
      ...middle,
      y: middle.y + Math.sin(t * around * 1.5) * 10,
      scale: springy(part(t, 0, 0.16)) * (1 + 0.15 * part(t, 0.9, 1)),
      turn: Math.sin(t * around * 2) * sway,
      alpha: part(t, 0, 0.05) * (1 - soft(part(t, 0.88, 1))),
    }),
  }
}

type Look = Actor['look']

/** Many of a kind, each with its own size, way and moment. */
function many(
  count: number,
  looks: Look[],
  move: (throws: ReturnType<typeof dice>, index: number) => Actor['pose'],
): Actor[] {
  const throws = dice(count)
  return Array.from({ length: count }, (_, index) => ({
    look: looks[index % looks.length]!,
    pose: move(throws, index),
  }))
}

/** Falls or, with a negative `height`, rises past the whole stage, swaying and turning. */
function drift(count: number, looks: Look[], upwards: boolean, spin: number) {
  return many(count, looks, ({ between }, index) => {
    const start = (index / count) * 0.42
    const x = between(40, width - 40)
    const [swing, phase, turns] = [between(30, 90), between(0, around), between(-spin, spin)]
    const scale = between(0.6, 1.15)
    return (t) => {
      const way = part(t, start, start + between(0.56, 0.56))
      if (!way || way === 1) return
      const y = -120 + way * (height + 240)
      return {
        x: x + Math.sin(way * around + phase) * swing,
        y: upwards ? height - y : y,
        scale,
        turn: phase * (spin > 1 ? 1 : 0) + Math.sin(way * around + phase) * 0.25 + turns * way,
        alpha: Math.min(1, (1 - way) * 5),
      }
    }
  })
}

export const rain = (count: number, ...looks: Look[]) => drift(count, looks, false, 3)
export const rise = (count: number, ...looks: Look[]) => drift(count, looks, true, 0.2)
export const shapes = (d: 'petal' | 'paper' | 'star' | 'dot', names: string[]): Look[] =>
  names.map((color) => ({ d: { petal, paper, star, dot }[d], color }))

/** Sparks fly out of one point and sink. */
export function burst(
  at: number,
  { x, y }: Pick<Pose, 'x' | 'y'>,
  count: number,
  looks: Look[],
  reach = 330,
  lasts = 0.34,
) {
  return many(count, looks, ({ between }, index) => {
    const angle = ((index + between(-0.3, 0.3)) / count) * around
    const distance = reach * between(0.45, 1)
    const scale = between(0.6, 1.3)
    return (t) => {
      const way = part(t, at, at + lasts)
      if (!way || way === 1) return
      const out = 1 - (1 - way) ** 3
      return {
        x: x + Math.cos(angle) * distance * out,
        y: y + Math.sin(angle) * distance * out + 130 * way * way,
        scale: scale * (1 - 0.6 * way),
        turn: angle + way * 3,
        alpha: Math.min(1, (1 - way) * 2.5),
      }
    }
  })
}

export const sparksFromGift = (looks: Look[], count = 22) => burst(0.08, middle, count, looks, 420, 0.45)

/** Little stars light up around the gift. */
export function twinkle(count: number, names = colors.gold, reach = 300) {
  return many(count, shapes('star', names), ({ between }, index) => {
    const angle = between(0, around)
    const distance = between(reach * 0.45, reach)
    const at = 0.12 + (index / count) * 0.64
    const scale = between(0.5, 1.3)
    return (t) => {
      const way = part(t, at, at + 0.2)
      if (!way || way === 1) return
      return {
        x: middle.x + Math.cos(angle) * distance,
        y: middle.y + Math.sin(angle) * distance,
        scale: scale * Math.sin(way * Math.PI),
        turn: way,
      }
    }
  })
}

/** Light turns behind the gift. */
export function rays(color = 'ffe08a', count = 12): Actor {
  const wedge = (index: number) => {
    const edge = (side: number) => {
      const angle = ((index + side * 0.22) / count) * around
      return `${Math.round(Math.cos(angle) * 620)} ${Math.round(Math.sin(angle) * 620)}`
    }
    return `M0 0L${edge(-1)}L${edge(1)}Z`
  }
  return {
    look: { d: Array.from({ length: count }, (_, index) => wedge(index)).join(''), color },
    pose: (t) => ({
      ...middle,
      turn: t * 1.2,
      scale: soft(part(t, 0, 0.3)),
      alpha: 0.34 * part(t, 0, 0.15) * (1 - part(t, 0.82, 0.98)),
    }),
  }
}

/** It grows dark, as far as any window reaches. */
export const night: Actor = {
  look: { d: `M-1000-1000H${width + 1000}V${height + 1000}H-1000Z`, color: '141238' },
  pose: (t) => ({ x: 0, y: 0, alpha: 0.82 * soft(part(t, 0, 0.08)) * (1 - soft(part(t, 0.9, 1))) }),
}

/** Rockets climb and burst, one after another. */
export function fireworks(count: number, from = 0) {
  const { between } = dice(count + 7)
  return Array.from({ length: count }, (_, index) => {
    const at = from + 0.1 + (index / count) * (0.55 - from)
    const x = width * (0.2 + 0.6 * ((index * 0.382 * 2) % 1))
    const y = between(height * 0.16, height * 0.46)
    const color = colors.party[index % colors.party.length]!
    const trail: Actor = {
      look: { d: 'M-4 0L0-60L4 0L0 90Z', color: 'fff0b8' },
      pose: (t) => {
        const way = part(t, at - 0.1, at)
        if (!way || way === 1) return
        return { x, y: height - (height - y) * soft(way), alpha: 0.9 - 0.5 * way }
      },
    }
    const sparks = shapes('dot', [color, 'fff6d8'])
    return [
      trail,
      ...burst(at, { x, y }, 22, sparks, 340),
      ...burst(at, { x, y }, 9, shapes('star', [color]), 180),
    ]
  }).flat()
}

/** Straight up through the clouds, after a moment of trembling on the ground. */
export function lift(emoji: string): Actor[] {
  const y = (t: number) => height * 0.78 - height * 1.1 * part(t, 0.28, 0.86) ** 2.2
  const rocket: Actor = {
    look: { emoji, size: 400 },
    pose: (t) => ({
      x: width / 2 + Math.sin(t * 160) * 5 * (1 - part(t, 0.3, 0.45)),
      y: y(t),
      turn: -Math.PI / 4,
      scale: springy(part(t, 0, 0.14)),
    }),
  }
  const smoke = many(26, [{ emoji: 'cloud', size: 230 }], ({ between }, index) => {
    const at = 0.14 + (index / 26) * 0.5
    const [side, grown] = [between(-1, 1), between(0.7, 1.5)]
    return (t) => {
      const way = part(t, at, at + 0.34)
      if (!way || way === 1) return
      const ground = Math.min(height * 0.93, y(at) + 250)
      return {
        x: width / 2 + side * (40 + 300 * way),
        y: ground + 60 * way,
        scale: grown * (0.35 + way),
        alpha: 0.95 * (1 - way),
      }
    }
  })
  const speed = many(20, shapes('star', colors.sky), ({ between }) => {
    const [x, at, scale] = [between(20, width - 20), between(0.3, 0.7), between(0.3, 0.8)]
    return (t) => {
      const way = part(t, at, at + 0.2)
      if (!way || way === 1) return
      return { x, y: -60 + way * (height + 120), scale, stretch: 0.5 }
    }
  })
  return [...speed, ...smoke, rocket]
}

/** Across the stage from right to left, slower in the middle so that it can be admired. */
export function cross(emoji: string, size: number, y: number, rock = 0.02): Actor {
  return {
    look: { emoji, size },
    pose: (t) => ({ x: crossing(t, size), y: y + Math.sin(t * 40) * 4, turn: Math.sin(t * 12) * rock }),
  }
}

function crossing(t: number, size: number) {
  const way = t + 0.11 * Math.sin(t * around)
  return width + size - way * (width + 2 * size)
}

/** Streaks of wind, and puffs behind whatever crosses the stage. */
export function wind(size: number, y: number): Actor[] {
  const streaks = many(16, [{ d: 'M-90-3H90V3H-90Z', color: '9fc4e8' }], ({ between }) => {
    const [at, height, scale] = [between(0, 0.75), y + between(-230, 190), between(0.5, 1.4)]
    return (t) => {
      const way = part(t, at, at + 0.16)
      if (!way || way === 1) return
      return { x: -200 + way * (width + 400), y: height, scale, alpha: 0.55 }
    }
  })
  const puffs = many(18, [{ emoji: 'cloud', size: 110 }], ({ between }, index) => {
    const at = (index / 18) * 0.9
    const [up, grown] = [between(0, 60), between(0.5, 1)]
    return (t) => {
      const way = part(t, at, at + 0.16)
      if (!way || way === 1) return
      return {
        x: crossing(at, size) + size * 0.5 + 60 * way,
        y: y + size * 0.3 - up * way,
        scale: grown * (0.4 + way),
        alpha: 0.8 * (1 - way),
      }
    }
  })
  return [...streaks, ...puffs]
}

/** Rows of water that roll by, the nearer ones lower and faster. */
export function sea(y: number): Actor[] {
  const crest =
    'M-900 0Q-825-46-750 0T-600 0T-450 0T-300 0T-150 0T0 0T150 0T300 0T450 0T600 0T750 0T900 0V520H-900Z'
  const rows = [
    { color: '8fd6ff', speed: 150 },
    { color: '55b8f5', speed: -300 },
    { color: '2c93e0', speed: 300 },
  ]
  return rows.map(({ color, speed }, row) => ({
    look: { d: crest, color },
    pose: (t) => ({
      x: width / 2 + speed * (t - 0.5),
      y:
        y +
        row * 62 +
        Math.sin(t * around * 2 + row) * 10 +
        700 * (1 - soft(part(t, 0, 0.1)) + soft(part(t, 0.9, 1))),
    }),
  }))
}

/** Rises from the ground and stands there. */
export function build(emoji: string, size: number): Actor[] {
  const y = height * 0.62
  const leaves = (t: number) => 1 - soft(part(t, 0.92, 1))
  const castle: Actor = {
    look: { emoji, size },
    pose: (t) => ({
      x: width / 2,
      y: y + 500 * (1 - springy(part(t, 0, 0.18))),
      alpha: part(t, 0, 0.06) * leaves(t),
    }),
  }
  const clouds = many(9, [{ emoji: 'cloud', size: 260 }], ({ between }, index) => {
    const scale = between(0.8, 1.3)
    return (t) => ({
      x: (index / 8) * width + Math.sin(t * around + index) * 24,
      y: y + size * 0.44 + (index % 2) * 46,
      scale: scale * soft(part(t, 0, 0.12)),
      alpha: leaves(t),
    })
  })
  return [castle, ...clouds]
}

/** A rainbow grows from left to right, and somebody rides over it. */
export function rainbow(emoji: string): Actor[] {
  const bands = ['ff6b81', 'ffa24c', 'ffd93c', '7ed957', '4fc3f7', 'b388ff']
  const [x, y, radius] = [width / 2, height * 0.56, 290]
  const ride = (t: number) => Math.PI * (1 + soft(part(t, 0.05, 0.62)))
  const arcs: Actor[] = bands.flatMap((color, band) => {
    const [outer, inner] = [radius - band * 22, radius - band * 22 - 23]
    const steps = 18
    return Array.from({ length: steps }, (_, step) => {
      const corner = (distance: number, place: number) => {
        const angle = Math.PI * (1 + place / steps)
        return `${Math.round(Math.cos(angle) * distance)} ${Math.round(Math.sin(angle) * distance)}`
      }
      const next = step + 1.04
      const d = `M${corner(outer, step)}L${corner(outer, next)}L${corner(inner, next)}L${corner(inner, step)}Z`
      const at = Math.PI * (1 + step / steps)
      return {
        look: { d, color },
        pose: (t: number) =>
          ride(t) > at ? { x, y, alpha: 0.85 * (1 - soft(part(t, 0.86, 1))) } : undefined,
      }
    })
  })
  const rider: Actor = {
    look: { emoji, size: 250 },
    pose: (t) => ({
      x: x + Math.cos(ride(t)) * (radius + 70),
      y: y + Math.sin(ride(t)) * (radius + 70),
      stretch: -1,
      turn: (ride(t) - Math.PI * 1.5) * 0.45,
      scale: springy(part(t, 0, 0.1)),
      alpha: 1 - soft(part(t, 0.86, 1)),
    }),
  }
  return [...arcs, rider]
}
