/*
 * Lists the pictures that carry the brand: the logo as two equal files, and the background of a
 * page. The logo is read as soon as this module is loaded, so without it not even the other groups
 * can be drawn.
 */
import { readFileSync } from 'node:fs'

const logo = readFileSync(new URL('../../app/static/logo.svg', import.meta.url), 'utf8')

/** Lies behind the one-click sign-in of the phone's carrier, which writes dark text over it. */
const carrierPage = `<svg xmlns="http://www.w3.org/2000/svg" width="750" height="1624" viewBox="0 0 750 1624">
  <path fill="#fff" d="M0 0h750v1624H0z"/>
  <path fill="#eeefff" d="M0 0h750v300C600 420 470 250 290 300S70 430 0 380z"/>
  <path fill="#dfe1ff" d="M0 0h750v180C640 290 500 130 320 170S90 290 0 240z"/>
  <circle cx="620" cy="120" r="46" fill="#ffcf5c" opacity=".85"/>
  <path fill="#f6f6ff" d="M0 1480c150-90 260 10 420-20s210-110 330-60v224H0z"/>
  <path fill="#eeefff" d="M0 1560c130-70 270 10 430-14s220-80 320-40v118H0z"/>
</svg>`

/**
 * Gives the root element a size of its own; only the first "<svg " is replaced.
 */
const logo200 = { markup: logo.replace('<svg ', '<svg width="200" height="200" '), width: 200, height: 200 }

export const brand = [
  { file: 'app/static/logo200.png', ...logo200 },
  { file: 'server/assets/wenlo/common/wenlologo.png', ...logo200 },
  { file: 'app/static/bg.png', markup: carrierPage, width: 750, height: 1624 },
]
