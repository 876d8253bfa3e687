/*
 * Builds the markup of the ready-made avatars and of the pictures that stand in where none was
 * chosen. Nothing is drawn here: `avatars` at the end pairs each markup with a file and a size,
 * and draw.ts hands the pairs to the studio. An avatar's number decides its file name, its sky,
 * whether it is a person or a pet, and for a person the hair; the other features come from `dice`,
 * which is given the same number.
 */
import { createAvatar } from '@dicebear/core'
import * as lorelei from '@dicebear/lorelei'
import { emoji } from './emoji'
import { dice } from './studio'

/**
 * Pixels of the finished picture. The shapes are placed in a field of 400 by 400 units, so another
 * size here scales the drawings without moving anything in them.
 */
const size = 240

/** Hair by its number in the set. Odd avatars show women, even ones men. */
const women = [13, 19, 40, 31, 17, 26, 32, 48, 23, 15, 42, 33, 16, 45, 10, 35, 41, 24, 46, 14]
/**
 * Each list holds twenty numbers, just enough for the forty people, so no two of them share their
 * hair. With a shorter list the last ones would ask for "variantundefined".
 */
const men = [1, 5, 37, 8, 20, 2, 22, 11, 39, 9, 36, 4, 12, 47, 3, 43, 28, 6, 30, 7]

/**
 * Hair and skin go to the avatar library, which takes colours without "#"; clothes go straight
 * into a `fill` and need it. Eyes and eyebrows are numbers that `two` turns into names, while
 * mouths are whole names already.
 */
const looks = {
  hair: ['2b2230', '3a2a28', '4b332c', '2b2230', '6b4433', '35304a', '8a5a3c', '3a2a28'],
  skin: ['fde4d6', 'fbdcc8', 'f8d3b8', 'f3c6a5'],
  clothes: [
    '#5b5fef',
    '#ffffff',
    '#ff8f7a',
    '#ffcf5c',
    '#3fb6a8',
    '#2f3a5f',
    '#f7b5c8',
    '#8fb7ff',
    '#e9e4d8',
  ],
  eyes: [24, 20, 23, 9, 10, 16, 4, 7],
  eyebrows: [2, 5, 6, 10],
  mouths: ['happy02', 'happy05', 'happy06', 'happy09', 'happy03', 'happy01', 'happy10'],
}

const skies = [
  ['#ffd9c7', '#ffb3a7'],
  ['#cfe6ff', '#9cc3ff'],
  ['#e3dcff', '#b9a9ff'],
  ['#d4f3e3', '#95d9bd'],
  ['#fff0c2', '#ffd27a'],
  ['#ffdfea', '#ffaec8'],
  ['#d8f1f5', '#8fd0dc'],
  ['#f0e6da', '#d9c3a8'],
] as const

/** What stands behind a face, drawn in white over the sky. */
const backdrops = [
  '<circle cx="290" cy="120" r="90"/>',
  '<path d="M0 300Q90 220 190 280T400 240V400H0z"/><circle cx="70" cy="80" r="34"/>',
  '<path d="M-20 130 130 -20H190L-20 190zM-20 290 290 -20H350L-20 350zM60 400 400 60V120L120 400z"/>',
  '<path d="M40 110a30 30 0 0 1 55-18 24 24 0 0 1 38 18zM270 70a34 34 0 0 1 62-20 28 28 0 0 1 44 20z"/>',
  '<path d="M0 250 90 130 150 210 260 90 400 260V400H0z"/>',
  '<circle cx="60" cy="70" r="9"/><circle cx="340" cy="60" r="13"/><circle cx="350" cy="220" r="8"/><circle cx="40" cy="210" r="12"/><circle cx="130" cy="30" r="6"/><circle cx="290" cy="20" r="5"/>',
  '<path d="M200 30a170 170 0 0 1 170 170V400H30V200A170 170 0 0 1 200 30"/>',
]

/**
 * Paints the full field, so it has to come first in a picture: whatever precedes it would be
 * covered.
 */
function sky(number: number) {
  // Steps of three through eight skies reach all of them: 1 takes index 3, 2 takes 6, 3 takes 1.
  // There are seven backdrops, so a pair of sky and backdrop returns only after 56 numbers. A
  // count of skies divisible by three would leave most of them unused.
  const [light, deep] = skies[(number * 3) % skies.length]!
  return `<defs><linearGradient id="sky" x2="0.4" y2="1"><stop stop-color="${light}"/><stop offset="1" stop-color="${deep}"/></linearGradient></defs>
    <rect width="400" height="400" fill="url(#sky)"/>
    <g fill="#fff" opacity=".38">${backdrops[number % backdrops.length]}</g>`
}

const picture = (body: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 400 400">${body}</svg>`

/**
 * Made for numbers from 1 to 40.
 */
function person(number: number) {
  const { between, pick } = dice(number)
  const woman = number % 2 === 1
  // Neighbours share an index, each in their own list: 7 gives women[3], hair 31, and 8 gives
  // men[3], hair 8.
  const hair = (woman ? women : men)[Math.floor((number - 1) / 2)]!
  const two = (variant: number) => `variant${String(variant).padStart(2, '0')}` as never
  // Lists of one entry and chances of 0 or 100 leave the library nothing to decide about these
  // features; our own throws have settled them. The result is an svg of its own, which gets a
  // width and height of 400 to match the units around it. Its blacks, short or long, become the
  // soft dark of the outline of the clothes.
  const face = createAvatar(lorelei, {
    hair: [two(hair)],
    hairColor: [pick(looks.hair)],
    skinColor: [pick(looks.skin)],
    eyes: [two(pick(looks.eyes))],
    eyebrows: [two(pick(looks.eyebrows))],
    mouth: [pick(looks.mouths) as never],
    glasses: [two(pick([1, 2, 5]))],
    glassesProbability: between(0, 1) < 0.22 ? 100 : 0,
    earrings: [two(pick([1, 2, 3]))],
    earringsProbability: woman && between(0, 1) < 0.3 ? 100 : 0,
    beardProbability: 0,
    frecklesProbability: 0,
    hairAccessoriesProbability: 0,
  })
    .toString()
    .replace('<svg ', '<svg width="400" height="400" ')
    .replace(/#000(000)?\b/g, '#2b2230')
  // Later shapes cover earlier ones: the cheeks lie on the face, and the clothes come last to hide
  // its lower edge.
  return picture(`${sky(number)}
    <g transform="translate(-8 12) scale(1.04)">
      ${face}
      <ellipse cx="196" cy="236" rx="17" ry="10" fill="#ff7d7d" opacity=".28"/>
      <ellipse cx="277" cy="232" rx="11" ry="9" fill="#ff7d7d" opacity=".28"/>
      <path d="M-20 430C-5 372 60 352 111 343 140 388 262 390 291 340 340 352 400 372 420 430z"
        fill="${pick(looks.clothes)}" stroke="#2b2230" stroke-width="5" stroke-linejoin="round"/>
    </g>`)
}

const pets = ['cat-face', 'panda', 'rabbit-face', 'fox', 'dog-face', 'bear']

/**
 * Takes 41 to 46, one for each pet. The emoji is 256 wide, so 72 units stay free on either side.
 */
const pet = (number: number) =>
  picture(`${sky(number)}<g transform="translate(72 80)">${emoji(pets[number - 41]!, 256)}</g>`)

/** For those who have not chosen a picture yet. */
const nobody = picture(`
  <defs><linearGradient id="sky" x2="0.5" y2="1"><stop stop-color="#c9cbff"/><stop offset="1" stop-color="#8d90f5"/></linearGradient></defs>
  <rect width="400" height="400" fill="url(#sky)"/>
  <g fill="#fff"><circle cx="200" cy="158" r="74"/><path d="M52 400C60 300 122 262 200 262S340 300 348 400z"/></g>
  <g fill="none" stroke="#7b7ef0" stroke-width="10" stroke-linecap="round"><path d="M176 144v10M224 144v10M172 182Q200 206 228 182"/></g>`)

/** For groups that have not chosen a picture yet. */
const group = picture(`
  <defs><linearGradient id="sky" x2="0.5" y2="1"><stop stop-color="#ffcf9c"/><stop offset="1" stop-color="#ff8f7a"/></linearGradient></defs>
  <rect width="400" height="400" fill="url(#sky)"/>
  <g fill="#fff" opacity=".6"><circle cx="96" cy="190" r="46"/><path d="M-4 400C0 300 36 256 96 256S192 300 196 400z"/><circle cx="304" cy="190" r="46"/><path d="M204 400C208 300 244 256 304 256S400 300 404 400z"/></g>
  <g fill="#fff" stroke="#ff9f82" stroke-width="10"><path d="M70 410C78 304 132 262 200 262S322 304 330 410z"/><circle cx="200" cy="166" r="70"/></g>
  <g fill="none" stroke="#f2745f" stroke-width="10" stroke-linecap="round"><path d="M178 154v10M222 154v10M174 188Q200 210 226 188"/></g>`)

/**
 * The 46 is forty people and six pets; one more pet needs a higher count here.
 */
export const avatars = [
  { file: 'server/assets/play/crowd-logo.jpg', markup: group, width: size, height: size },
  { file: 'server/assets/play/ucenter-avatar.jpg', markup: nobody, width: size, height: size },
  { file: 'server/assets/shop/static/missing-face.png', markup: nobody, width: size, height: size },
  ...Array.from({ length: 46 }, (_, index) => index + 1).map((number) => ({
    file: `server/assets/avatar/${number}.jpg`,
    markup: number > 40 ? pet(number) : person(number),
    width: size,
    height: size,
    // The login page loads some of them, so they are kept small.
    quality: 74,
  })),
]
