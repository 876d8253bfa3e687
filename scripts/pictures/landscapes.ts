/*
 * Describes landscapes as plain numbers and turns each into a small page that paints itself. A
 * terrain and an hour are spread into one place, where later keys win. picture then joins a
 * canvas, an SVG of silhouettes over it and a script that calls paint with the shader's text and
 * the place as JSON. paint is handed over as source text and runs in the browser, so it can use
 * nothing else from this module. The keys of a place have to match the names of the shader's
 * uniforms.
 */
import { readFileSync } from 'node:fs'
import {
  airBalloon,
  birds,
  couple,
  filters,
  palm,
  pine,
  pines,
  reeds,
  sailboat,
  skyline,
  tent,
} from './silhouettes'

/**
 * Found relative to this module, so the working directory does not matter. The text later stands
 * inside a script element, and JSON.stringify does not escape a closing script tag, so the shader
 * must not contain one.
 */
const shader = readFileSync(new URL('landscape.glsl', import.meta.url), 'utf8')

/** A colour as light, so that strengths can be added up. */
const light = (hex: string, strength = 1) =>
  [0, 2, 4].map((at) => (parseInt(hex.slice(at, at + 2), 16) / 255) ** 2.2 * strength)

/**
 * Light and air, spread over a terrain. light raises each channel to 2.2 and then multiplies it by
 * the strength: '80' gives about 0.22, and 'ff' at 1.9 gives 1.9, so values above 1 are normal.
 * Only night sets clouds and stars; it thereby replaces those of the terrain before it, unless the
 * scene gives its own afterwards.
 */
const hours = {
  noon: {
    sunAt: [-0.9, 0.6],
    sunlight: light('fff4e0', 1.5),
    zenith: light('2f7fd6'),
    horizon: light('b9dcf5'),
    glow: light('fff0d0', 0.25),
    ambience: light('8fb4e0', 0.75),
    haze: 0.012,
  },
  golden: {
    sunAt: [0.8, 0.2],
    sunlight: light('ffc37a', 1.9),
    zenith: light('3a74d0'),
    horizon: light('ffc083'),
    glow: light('ff9d4a', 0.8),
    ambience: light('7d9be0', 0.5),
    haze: 0.03,
  },
  dusk: {
    sunAt: [0.15, 0.06],
    sunlight: light('ff8a4a', 2),
    zenith: light('33488f'),
    horizon: light('ff9d6b'),
    glow: light('ff7a3c', 1),
    ambience: light('7d78b8', 0.4),
    haze: 0.04,
  },
  rose: {
    sunAt: [-0.35, 0.09],
    sunlight: light('ffa08a', 1.7),
    zenith: light('5b6fc4'),
    horizon: light('ffb8c4'),
    glow: light('ff9a8a', 0.6),
    ambience: light('9a8fd0', 0.5),
    haze: 0.045,
  },
  blue: {
    sunAt: [2.6, 0.3],
    sunlight: light('8fa8ff', 0.3),
    zenith: light('1d2f6f'),
    horizon: light('e08a9a', 0.8),
    glow: light('ff9a6a', 0.2),
    ambience: light('6a78c0', 0.35),
    haze: 0.04,
  },
  night: {
    sunAt: [2.5, 0.5],
    sunlight: light('9fb4ff', 0.12),
    zenith: light('0b1233'),
    horizon: light('26305e'),
    glow: [0, 0, 0],
    ambience: light('4a5aa0', 0.12),
    haze: 0.03,
    clouds: 0,
    stars: 1,
  },
}

/**
 * Has to be spread after hours.night, which holds the same three keys and would otherwise win. The
 * other values of the night stay, such as its haze.
 */
const moon = { sunAt: [0.12, 0.22], sunlight: light('dfe6ff', 0.9), glow: light('7f93d8', 0.25) }

/**
 * The base of all terrains: sea and land copy it, dunes and hills build on land, and pale on
 * dunes. A setting added here therefore reaches every scene. One that no place gives would stay 0,
 * as WebGL starts its uniforms.
 */
const lake = {
  eye: [0, 0.16, 0],
  look: [0, 0.06],
  zoom: 1.1,
  clouds: 0.5,
  seed: 1,
  relief: 3.2,
  spread: 4.5,
  shore: [3, 13],
  water: 0,
  waves: 0.08,
  snowline: 1.3,
  rock: light('8d8378'),
  grass: light('3f5c2c'),
  snow: light('f6f9ff'),
  smoothness: 0,
  stars: 0,
  aurora: 0,
}
/**
 * As in lake and land, the first number of shore is below the second.
 */
const sea = { ...lake, shore: [100, 101], waves: 0.4, clouds: 0.7 }
const land = { ...lake, shore: [-100, -99], water: -100 }
/**
 * Rock and grass share one colour, so the ground shows no border between them; change both
 * together.
 */
const dunes = {
  ...land,
  smoothness: 1,
  relief: 2.5,
  spread: 4,
  eye: [0, 2.2, 0],
  look: [0, -0.08],
  rock: light('e0a060'),
  grass: light('e0a060'),
  snowline: 50,
}
const hills = {
  ...land,
  smoothness: 0.8,
  relief: 2.2,
  spread: 4,
  eye: [0, 2, 0],
  look: [0, -0.05],
  snowline: 50,
}

/**
 * Keeps the look, smoothness and snowline of dunes. White comes out of light as 1, 1, 1.
 */
const pale = {
  ...dunes,
  relief: 1.1,
  spread: 1.6,
  eye: [0, 1.5, 0],
  rock: light('ffffff'),
  grass: light('ffffff'),
}

/**
 * The keys are free, so a misspelt one passes the type check. paint then gets null for its
 * location, and WebGL silently ignores the value. Lists should hold two or three numbers, since
 * anything longer than two is sent as a vec3.
 */
type Place = Record<string, number | number[]>

interface Scene {
  /**
   * Spread in the order of terrain, hour and own changes. For 'northern-lights', stars is 0 from
   * the lake, 1 from the night and in the end 0.5 from the scene.
   */
  place: Place
  /** Shapes before it, and their colour. */
  front?: string
  /**
   * Set as both fill and color of the SVG, so it reaches shapes that name no fill and those that
   * use currentColor. Without it they are #14162b.
   */
  ink?: string
}

/** What people post: 720 by 960. */
const scenes: Record<string, Scene> = {
  'mountain-lake': {
    place: { ...lake, ...hours.noon, seed: 2 },
    ink: '#0e1d1c',
    front: pines(-10, 210, 980, 420, 3),
  },
  'evening-lake': { place: { ...lake, ...hours.golden, seed: 3, clouds: 0.6 } },
  'rose-lake': {
    place: { ...lake, ...hours.rose, seed: 4, clouds: 0.7 },
    ink: '#2c2350',
    front: reeds(720, 975, 230, 5) + birds(300, 200, 17),
  },
  'red-lake': {
    place: { ...lake, ...hours.dusk, seed: 8, clouds: 0.7 },
    ink: '#1d1024',
    front: pines(740, 470, 990, 520, 7),
  },
  'sunset-sail': {
    place: { ...sea, ...hours.dusk },
    ink: '#2a1330',
    front: sailboat(250, 560, 90) + birds(420, 300, 14),
  },
  'sunset-together': {
    place: { ...sea, ...hours.dusk, seed: 5, sunAt: [0, 0.07], look: [0, 0.1] },
    ink: '#21102a',
    front: '<path d="M-10 960V884Q180 852 390 866T730 900V960z"/>' + couple(330, 872, 150),
  },
  'blue-sea': {
    place: { ...sea, ...hours.noon, waves: 0.6, seed: 9 },
    ink: '#12301f',
    front: palm(640, 1000, 660, -130),
  },
  'rose-sea': { place: { ...sea, ...hours.rose, seed: 6 } },
  dunes: { place: { ...dunes, ...hours.golden, sunAt: [1.4, 0.25], clouds: 0.1 } },
  'air-balloons': {
    place: { ...hills, ...hours.noon, seed: 12, clouds: 0.6 },
    front:
      airBalloon(210, 250, 130, ['#ff8a65', '#e5533d']) +
      airBalloon(500, 170, 78, ['#ffd76a', '#f2a03c']) +
      airBalloon(590, 340, 46, ['#8fb0ff', '#5b5fef']),
  },
  'morning-hills': { place: { ...hills, ...hours.golden, sunAt: [-0.7, 0.3], seed: 21, haze: 0.07 } },
  'lilac-hills': { place: { ...pale, ...hours.rose, clouds: 0.2, seed: 3 } },
  'snow-peaks': {
    place: {
      ...land,
      ...hours.noon,
      seed: 22,
      spread: 6,
      relief: 4,
      eye: [0, 4, 0],
      look: [0, -0.06],
      snowline: 1,
      haze: 0.03,
    },
  },
  camp: {
    place: { ...lake, ...hours.night, seed: 6 },
    ink: '#05070f',
    front: `<path d="M-10 960V850Q200 800 420 836T730 846V960z"/>${pines(-10, 190, 880, 420, 9)}${pine(690, 880, 300)}${tent(430, 846, 190)}`,
  },
  'northern-lights': { place: { ...lake, ...hours.night, seed: 7, stars: 0.5, aurora: 1 } },
  'city-evening': {
    place: { ...sea, ...hours.blue, waves: 0.15, clouds: 0.5 },
    front: skyline(720, 528, 400, 3),
  },
  'city-night': {
    place: { ...sea, ...hours.night, waves: 0.2, stars: 0.6, seed: 2 },
    front: skyline(720, 528, 460, 11, '#262e6b'),
  },
  'moon-over-the-sea': {
    place: { ...sea, ...hours.night, ...moon, stars: 0.35, clouds: 0.45, waves: 0.5, seed: 11 },
    ink: '#04060f',
    front: pines(-10, 170, 985, 480, 13),
  },
  'winter-lake': {
    place: { ...lake, ...hours.rose, haze: 0.02, seed: 18, snowline: 0.25, clouds: 0.35 },
    ink: '#1f2544',
    front: pines(740, 560, 985, 380, 17) + pines(-10, 120, 985, 260, 19),
  },
  'autumn-lake': {
    place: {
      ...lake,
      ...hours.golden,
      haze: 0.015,
      seed: 25,
      snowline: 2.2,
      grass: light('c8742a'),
      clouds: 0.5,
    },
    ink: '#2a1710',
    front: birds(420, 230, 16, 3),
  },
}

/** What lies behind the names in profiles: 900 by 600. The first one greets those who chose none. */
const backgrounds: Scene[] = [
  { place: { ...lake, ...hours.blue, seed: 31, clouds: 0.6, haze: 0.05 } },
  { place: { ...lake, ...hours.rose, seed: 32, clouds: 0.6 } },
  { place: { ...sea, ...hours.dusk, seed: 33 } },
  { place: { ...lake, ...hours.noon, seed: 34 } },
  { place: { ...lake, ...hours.night, seed: 35, aurora: 1, stars: 0.5 } },
  { place: { ...hills, ...hours.golden, sunAt: [-0.9, 0.3], seed: 36, clouds: 0.6 } },
  { place: { ...sea, ...hours.blue, waves: 0.15, seed: 37 }, front: skyline(900, 330, 230, 21) },
  { place: { ...pale, ...hours.dusk, seed: 38, clouds: 0.4 } },
]

/** Fills the canvas of the page with one place. Runs in the page. */
function paint(source: string, place: Place) {
  // The script stands after the canvas in the page, so the element exists by now.
  const canvas = document.querySelector('canvas')!
  // Without preserveDrawingBuffer the browser may clear the canvas once it has been shown, and a
  // later capture of the page could find it empty.
  const gl = canvas.getContext('webgl2', { preserveDrawingBuffer: true })!
  const program = gl.createProgram()
  // One triangle covers the canvas without any vertex buffer: the ids 0, 1 and 2 give the corners
  // (-1, -1), (3, -1) and (-1, 3), around the square from -1 to 1. The version line must stay at
  // the very start of the string, since GLSL allows nothing before it.
  const corners = `#version 300 es
    void main() { gl_Position = vec4(vec2(gl_VertexID & 1, gl_VertexID >> 1) * 4.0 - 1.0, 0, 1); }`
  for (const [kind, text] of [
    [gl.VERTEX_SHADER, corners],
    [gl.FRAGMENT_SHADER, source],
  ] as const) {
    const part = gl.createShader(kind)!
    gl.shaderSource(part, text)
    gl.compileShader(part)
    gl.attachShader(program, part)
  }
  gl.linkProgram(program)
  // Compiling is not checked separately above, but a shader that did not compile makes the link
  // fail too, so both cases stop here.
  if (!gl.getProgramParameter(program, gl.LINK_STATUS)) throw new Error(gl.getProgramInfoLog(program) ?? '')
  gl.useProgram(program)
  // size comes last, so the canvas's real measure wins over a key of that name. Uniform calls act
  // on the program in use, hence useProgram before them.
  for (const [name, value] of Object.entries({ ...place, size: [canvas.width, canvas.height] })) {
    // Turns a single number into a list of one and leaves lists as they are: 0.5 becomes [0.5],
    // while [3, 13] stays. The length then picks the call.
    const numbers = [value].flat()
    const at = gl.getUniformLocation(program, name)
    if (numbers.length === 1) gl.uniform1fv(at, numbers)
    else if (numbers.length === 2) gl.uniform2fv(at, numbers)
    else gl.uniform3fv(at, numbers)
  }
  gl.drawArrays(gl.TRIANGLES, 0, 3)
  gl.finish()
}

function picture(file: string, { place, front = '', ink = '#14162b' }: Scene, width: number, height: number) {
  // The canvas is taken out of the flow, so the SVG starts in the same corner, and it covers the
  // canvas because it is positioned too and comes later.
  const markup = `<canvas width="${width}" height="${height}" style="position:absolute"></canvas>
    <svg style="position:relative;color:${ink}" fill="${ink}" width="${width}" height="${height}">${filters}${front}</svg>
    <script>(${paint})(${JSON.stringify(shader)}, ${JSON.stringify(place)})</script>`
  return { file: `server/assets/${file}.jpg`, markup, width, height, quality: 76 }
}

/**
 * Backgrounds are named by their position: the first gets a name of its own, the others become 1
 * to 7. Putting a new one in between renames all that follow, so add it at the end.
 */
export const landscapes = [
  ...Object.entries(scenes).map(([name, scene]) => picture(`pictures/${name}`, scene, 720, 960)),
  ...backgrounds.map((scene, index) =>
    picture(index ? `backgrounds/${index}` : 'play/user-bj_Jc', scene, 900, 600),
  ),
]
