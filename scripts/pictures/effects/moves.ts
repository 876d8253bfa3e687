/*
 * Composes the actors of an animation: looks together with functions that tell their pose at any
 * time from 0 to 1. These times are shares of the whole animation, so a longer gift plays the same
 * moves more slowly. Crowds of small things go through `many`, which plans a `Flight` for each,
 * and `fly` turns that into an actor that is away outside its flight. All throws of the dice
 * happen while the actors are made; the poses only calculate from them. Whoever joins the lists
 * decides by their order what covers what.
 */
import { dice } from '../studio'
import { type Actor, type Pose, stage } from './animation'

// What gifts do on the stage. Each answers actors for `keepAnimation`.

const { width, height } = stage
/**
 * The gift's place, a little above the centre of the stage: 375 across and about 715 down.
 */
const middle = { x: width / 2, y: height * 0.44 }
const around = 2 * Math.PI

/** How far a time has come between two moments, from 0 to 1. */
const part = (time: number, from: number, to: number) => Math.min(1, Math.max(0, (time - from) / (to - from)))
/**
 * Starts and ends gently, and expects a value from 0 to 1: 0.25 gives about 0.16, 0.5 stays 0.5.
 */
const soft = (way: number) => way * way * (3 - 2 * way)
/** Shoots a little beyond its end before it comes to rest. */
const springy = (way: number) => 1 + 2.7 * (way - 1) ** 3 + 1.7 * (way - 1) ** 2

type Look = Actor['look']

/**
 * Drawn around 0, 0, since that is the point a pose moves, turns and scales them about.
 */
const drawings = {
  star: 'M0-40C4-10 10-4 40 0C10 4 4 10 0 40C-4 10-10 4-40 0C-10-4-4-10 0-40Z',
  petal: 'M0-26C18-22 24 2 0 26C-24 2-18-22 0-26Z',
  paper: 'M-12-8H12V8H-12Z',
  dot: 'M-9 0A9 9 0 1 0 9 0A9 9 0 1 0-9 0Z',
}

/**
 * Always six digits: the writer reads them in pairs, and a short "fff" would come out as pure red.
 */
export const colors = {
  gold: ['ffd45e', 'ffb52e', 'fff0b8'],
  rose: ['ff5f7e', 'e8365c', 'ff93a8'],
  party: ['ff5f7e', 'ffc93c', '4fc3f7', '7ed957', 'b388ff'],
  sky: ['ffffff', '9fdcff', '6fc4ff'],
}

/**
 * One look for each colour. `many` goes through them in turn, so the colours alternate.
 */
export const shapes = (name: keyof typeof drawings, names: string[]): Look[] =>
  names.map((color) => ({ d: drawings[name], color }))

/** Something that is on the stage for a while only; its `way` goes from 0 to 1 meanwhile. */
interface Flight {
  /**
   * A share of the whole animation, like `lasts`. If both together exceed 1, the end of the flight
   * is cut off.
   */
  from: number
  lasts: number
  pose: (way: number) => Pose
}

const fly = (look: Look, { from, lasts, pose }: Flight): Actor => ({
  look,
  // With `from` 0.1 and `lasts` 0.5, the time 0.35 is half the way. At the very ends the actor is
  // away already, so no pose has to deal with 0 or 1.
  pose(time) {
    const way = (time - from) / lasts
    return way > 0 && way < 1 ? pose(way) : undefined
  },
})

/** Many of a kind, each with its own size, way and moment. */
function many(
  count: number,
  looks: Look[],
  plan: (throws: ReturnType<typeof dice>, index: number) => Flight,
) {
  // One set of dice serves the whole crowd. `plan` runs once for each thing, and its throws stay
  // fixed for the flight; thrown within a pose, they would differ from frame to frame.
  const throws = dice(count)
  return Array.from({ length: count }, (_, index) => fly(looks[index % looks.length]!, plan(throws, index)))
}

/** The gift itself: it springs up in the middle, sways and fades. */
export function appear(emoji: string, size = 440, sway = 0.06): Actor {
  return {
    look: { emoji, size },
    // At time 0.09 the gift is about a tenth too large, and at 0.16 it has settled. From 0.88 on
    // it fades, swelling by 15 percent during the last tenth.
    pose: (time) => ({
      x: middle.x,
      y: middle.y + Math.sin(time * around * 1.5) * 10,
      scale: springy(part(time, 0, 0.16)) * (1 + 0.15 * part(time, 0.9, 1)),
      turn: Math.sin(time * around * 2) * sway,
      alpha: part(time, 0, 0.05) * (1 - soft(part(time, 0.88, 1))),
    }),
  }
}

/** Things pass the whole stage, swaying on their way. */
function drift(count: number, looks: Look[], upwards: boolean) {
  return many(count, looks, ({ between }, index) => {
    const [x, swing, phase] = [between(40, width - 40), between(30, 90), between(0, around)]
    // Only falling things tumble; rising ones, such as balloons, just lean with their sway.
    const [scale, turns] = [between(0.6, 1.15), upwards ? 0 : between(-3, 3)]
    // Starts are spread over the first 0.42, so that even the last thing is gone by 0.98.
    return {
      from: (index / count) * 0.42,
      lasts: 0.56,
      pose(way) {
        const sway = Math.sin(way * around + phase)
        // Runs from 120 above the stage to 120 below it, so that things enter and leave unseen;
        // upwards it is mirrored.
        const y = way * (height + 240) - 120
        return {
          x: x + sway * swing,
          y: upwards ? height - y : y,
          scale,
          turn: sway * 0.25 + turns * (1 + way),
          alpha: Math.min(1, (1 - way) * 5),
        }
      },
    }
  })
}

export const rain = (count: number, ...looks: Look[]) => drift(count, looks, false)
export const rise = (count: number, ...looks: Look[]) => drift(count, looks, true)

/** Sparks fly out of one point and sink. */
export function burst(from: number, { x, y }: Pose, count: number, looks: Look[], reach = 330, lasts = 0.34) {
  return many(count, looks, ({ between }, index) => {
    // Each spark has its own slice of the circle and strays by at most 0.3 of it, so the ring
    // looks uneven but has no large holes.
    const angle = ((index + between(-0.3, 0.3)) / count) * around
    const [distance, scale] = [reach * between(0.45, 1), between(0.6, 1.3)]
    return {
      from,
      lasts,
      pose(way) {
        // Fast at first, then slowing: halfway through the time a spark has covered 87.5 percent
        // of its distance. The sinking grows with the square of `way` and takes over towards the
        // end.
        const out = distance * (1 - (1 - way) ** 3)
        return {
          x: x + Math.cos(angle) * out,
          y: y + Math.sin(angle) * out + 130 * way * way,
          scale: scale * (1 - 0.6 * way),
          turn: angle + way * 3,
          alpha: Math.min(1, (1 - way) * 2.5),
        }
      },
    }
  })
}

/**
 * Starts while the gift is still springing up, and reaches farther than an ordinary burst.
 */
export const sparksFromGift = (looks: Look[], count = 22) => burst(0.08, middle, count, looks, 420, 0.45)

/** Little stars light up around the gift. */
export function twinkle(count: number, names = colors.gold, reach = 300) {
  return many(count, shapes('star', names), ({ between }, index) => {
    const [angle, distance, scale] = [between(0, around), reach * between(0.45, 1), between(0.5, 1.3)]
    return {
      from: 0.12 + (index / count) * 0.64,
      lasts: 0.2,
      // The sine lets a star grow from nothing and shrink back, so it needs no fading.
      pose: (way) => ({
        x: middle.x + Math.cos(angle) * distance,
        y: middle.y + Math.sin(angle) * distance,
        scale: scale * Math.sin(way * Math.PI),
        turn: way,
      }),
    }
  })
}

/** A point on a circle, as a path writes it. */
const corner = (distance: number, angle: number) =>
  `${Math.round(Math.cos(angle) * distance)} ${Math.round(Math.sin(angle) * distance)}`

/** Light turns behind the gift. */
export function rays(color = 'ffe08a', count = 12): Actor {
  // Takes fractions of an index too: with 12 rays a slot is 30 degrees, and a wedge from -0.22 to
  // +0.22 fills about 13 of them.
  const edge = (index: number) => corner(620, (index / count) * around)
  const wedges = Array.from(
    { length: count },
    (_, index) => `M0 0L${edge(index - 0.22)}L${edge(index + 0.22)}Z`,
  )
  return {
    look: { d: wedges.join(''), color },
    pose: (time) => ({
      ...middle,
      turn: time * 1.2,
      scale: soft(part(time, 0, 0.3)),
      alpha: 0.34 * part(time, 0, 0.15) * (1 - part(time, 0.82, 0.98)),
    }),
  }
}

/** It grows dark, as far as any window reaches. */
export const night: Actor = {
  look: { d: `M-1000-1000H${width + 1000}V${height + 1000}H-1000Z`, color: '141238' },
  // At 0, 0 the coordinates of the path are those of the stage. It has to be the first actor, or
  // it would darken those before it.
  pose: (time) => ({ x: 0, y: 0, alpha: 0.82 * soft(part(time, 0, 0.08)) * (1 - soft(part(time, 0.9, 1))) }),
}

/** Rockets climb and burst, one after another. */
export function fireworks(count: number, start = 0) {
  const { between } = dice(count + 7)
  return Array.from({ length: count }, (_, index) => {
    // The first trail sets off at `start`. No burst begins later than 0.65, so with its 0.34 each
    // is over before the animation ends.
    const at = start + 0.1 + (index / count) * (0.55 - start)
    // The remainder scatters the rockets across the middle 60 percent of the width: the first at
    // 150, the second at about 494.
    const [x, y] = [width * (0.2 + 0.6 * ((index * 0.764) % 1)), height * between(0.16, 0.46)]
    const color = colors.party[index % colors.party.length]!
    const trail = fly(
      { d: 'M-4 0L0-60L4 0L0 90Z', color: 'fff0b8' },
      {
        from: at - 0.1,
        lasts: 0.1,
        // Arrives at x, y just when the two bursts begin there.
        pose: (way) => ({ x, y: height - (height - y) * soft(way), alpha: 0.9 - 0.5 * way }),
      },
    )
    const outer = burst(at, { x, y }, 22, shapes('dot', [color, 'fff6d8']), 340)
    const inner = burst(at, { x, y }, 9, shapes('star', [color]), 180)
    return [trail, ...outer, ...inner]
  }).flat()
}

/** Straight up through the clouds, after a moment of trembling on the ground. */
export function lift(emoji: string): Actor[] {
  // Stands at 0.78 of the height until 0.28, then gains speed and ends at -0.32, well above the
  // stage.
  const climb = (time: number) => height * (0.78 - 1.1 * part(time, 0.28, 0.86) ** 2.2)
  const rocket: Actor = {
    look: { emoji, size: 400 },
    pose: (time) => ({
      x: width / 2 + Math.sin(time * 160) * 5 * (1 - part(time, 0.3, 0.45)),
      y: climb(time),
      turn: -Math.PI / 4,
      scale: springy(part(time, 0, 0.14)),
    }),
  }
  const smoke = many(26, [{ emoji: 'cloud', size: 230 }], ({ between }, index) => {
    const from = 0.14 + (index / 26) * 0.5
    // A puff stays where the rocket was when it appeared, 250 below its middle, but never lower
    // than 0.93 of the height. That holds on the ground, where the sum would be about 1517 and the
    // limit is 1510.
    const [side, size, y] = [between(-1, 1), between(0.7, 1.5), Math.min(height * 0.93, climb(from) + 250)]
    return {
      from,
      lasts: 0.34,
      pose: (way) => ({
        x: width / 2 + side * (40 + 300 * way),
        y: y + 60 * way,
        scale: size * (0.35 + way),
        alpha: 0.95 * (1 - way),
      }),
    }
  })
  // They rush downwards once the rocket has left the ground, squeezed to half their width, which
  // makes the climb look fast.
  const stars = many(20, shapes('star', colors.sky), ({ between }) => {
    const [x, scale] = [between(20, width - 20), between(0.3, 0.8)]
    return {
      from: between(0.3, 0.7),
      lasts: 0.2,
      pose: (way) => ({ x, y: way * (height + 120) - 60, scale, stretch: 0.5 }),
    }
  })
  return [...stars, ...smoke, rocket]
}

/** From right to left, slower in the middle so that it can be admired. */
function crossing(time: number, size: number) {
  // Speed falls from about 1.7 times the average at the edges to 0.3 in the middle. A factor above
  // 0.159 instead of 0.11 would make things roll backwards there.
  const way = time + 0.11 * Math.sin(time * around)
  // From one whole size beyond the right edge to one beyond the left: with 460, from 1210 to -460.
  return width + size - way * (width + 2 * size)
}

export function cross(emoji: string, size: number, y: number, rock = 0.02): Actor {
  return {
    look: { emoji, size },
    pose: (time) => ({
      x: crossing(time, size),
      y: y + Math.sin(time * 40) * 4,
      turn: Math.sin(time * 12) * rock,
    }),
  }
}

/** Streaks of wind, and puffs behind whatever crosses the stage. */
export function wind(size: number, y: number): Actor[] {
  // Streaks run from left to right, against whatever crosses.
  const streaks = many(16, [{ d: 'M-90-3H90V3H-90Z', color: '9fc4e8' }], ({ between }) => {
    const [level, scale] = [y + between(-230, 190), between(0.5, 1.4)]
    return {
      from: between(0, 0.75),
      lasts: 0.16,
      pose: (way) => ({ x: way * (width + 400) - 200, y: level, scale, alpha: 0.55 }),
    }
  })
  const puffs = many(18, [{ emoji: 'cloud', size: 110 }], ({ between }, index) => {
    const from = (index / 18) * 0.9
    // Asks `crossing` where the vehicle is at that moment and adds half its size, which is its
    // rear, as it moves left.
    const [x, up, scale] = [crossing(from, size) + size / 2, between(0, 60), between(0.5, 1)]
    return {
      from,
      lasts: 0.16,
      pose: (way) => ({
        x: x + 60 * way,
        y: y + size * 0.3 - up * way,
        scale: scale * (0.4 + way),
        alpha: 0.8 * (1 - way),
      }),
    }
  })
  return [...streaks, ...puffs]
}

/** Rows of water that roll by, one before the other. */
export function sea(y: number): Actor[] {
  // Each T mirrors the curve before it, so crests and troughs alternate and a wave repeats every
  // 300 units. The path runs from -1050 to 900, wide enough that its ends stay out of sight while
  // the rows shift by up to 150 either way.
  const waves = Array.from({ length: 12 }, (_, index) => `T${150 * index - 750} 0`).join('')
  const rows = [
    { color: '8fd6ff', speed: 150 },
    { color: '55b8f5', speed: -300 },
    { color: '2c93e0', speed: 300 },
  ]
  return rows.map(({ color, speed }, row) => ({
    look: { d: `M-1050 0Q-975-46-900 0${waves}V520H-1050Z`, color },
    pose(time) {
      // 1 at the start and the end, 0 between: the water rises from 700 below, where none of it
      // shows, and sinks back.
      const low = 1 - soft(part(time, 0, 0.1)) + soft(part(time, 0.9, 1))
      return {
        x: width / 2 + speed * (time - 0.5),
        y: y + row * 62 + Math.sin(time * around * 2 + row) * 10 + 700 * low,
      }
    },
  }))
}

/** Rises from the clouds and stands there. */
export function build(emoji: string, size: number): Actor[] {
  const y = height * 0.62
  const fade = (time: number) => 1 - soft(part(time, 0.92, 1))
  // Spread evenly from edge to edge, every second one 46 lower, around the foot of the building.
  const clouds = Array.from({ length: 9 }, (_, index): Actor => ({
    look: { emoji: 'cloud', size: 300 },
    pose: (time) => ({
      x: (index / 8) * width + Math.sin(time * around + index) * 24,
      y: y + size * 0.44 + (index % 2) * 46,
      scale: soft(part(time, 0, 0.12)),
      alpha: fade(time),
    }),
  }))
  const building: Actor = {
    look: { emoji, size },
    // Comes from 500 below and overshoots by about 50 before it settles.
    pose: (time) => ({
      x: width / 2,
      y: y + 500 * (1 - springy(part(time, 0, 0.18))),
      alpha: part(time, 0, 0.06) * fade(time),
    }),
  }
  // The clouds come last so that they hide the foot.
  return [building, ...clouds]
}

/** A rainbow grows from left to right, and somebody rides over it. */
export function rainbow(emoji: string): Actor[] {
  const bands = ['ff6b81', 'ffa24c', 'ffd93c', '7ed957', '4fc3f7', 'b388ff']
  const steps = 18
  const [x, y, radius] = [width / 2, height * 0.56, 290]
  // The angle of the rider, from π at the left end over the top to 2π at the right. The bands
  // follow it too, so they grow right under the rider.
  const ride = (time: number) => Math.PI * (1 + soft(part(time, 0.05, 0.62)))
  const fade = (time: number) => 1 - soft(part(time, 0.86, 1))

  const pieces = bands.flatMap((color, band) => {
    // Each band is 23 thick but only 22 from the next, so that they overlap by a unit.
    const [outer, inner] = [radius - band * 22, radius - band * 22 - 23]
    return Array.from({ length: steps }, (_, step): Actor => {
      const from = Math.PI * (1 + step / steps)
      // A little longer than its step, so that no gap shows.
      const to = Math.PI * (1 + (step + 1.04) / steps)
      const ends = [corner(outer, from), corner(outer, to), corner(inner, to), corner(inner, from)]
      return {
        look: { d: `M${ends.join('L')}Z`, color },
        // A piece shows once the rider has passed its beginning; before that it is away, not just
        // transparent.
        pose: (time) => (ride(time) > from ? { x, y, alpha: 0.85 * fade(time) } : undefined),
      }
    })
  })
  const rider: Actor = {
    look: { emoji, size: 250 },
    // Rides 70 outside the outer band, mirrored by the negative stretch. The lean is 0 at the top
    // and about 40 degrees at either end.
    pose: (time) => ({
      x: x + Math.cos(ride(time)) * (radius + 70),
      y: y + Math.sin(ride(time)) * (radius + 70),
      stretch: -1,
      turn: (ride(time) - Math.PI * 1.5) * 0.45,
      scale: springy(part(time, 0, 0.1)),
      alpha: fade(time),
    }),
  }
  return [...pieces, rider]
}
