/*
 * Turns a table of gift names into a list of pictures to draw, pairing the markup of an emoji at
 * 200 by 200 with the path of its .webp file. The emojis are looked up while the module loads, so
 * a name that the icon set lacks throws on import.
 */
import { emoji } from './emoji'

/**
 * The key becomes the file name and the value names the emoji: coffee is drawn from hot-beverage
 * and lands in coffee.webp. Renaming a key therefore moves the file.
 */
const drawings = {
  rose: 'rose',
  coffee: 'hot-beverage',
  lollipop: 'lollipop',
  kiss: 'kiss-mark',
  beer: 'clinking-beer-mugs',
  tea: 'bubble-tea',
  star: 'glowing-star',
  heart: 'heart-with-ribbon',
  letter: 'love-letter',
  balloon: 'balloon',
  cake: 'birthday-cake',
  bouquet: 'bouquet',
  bear: 'teddy-bear',
  microphone: 'studio-microphone',
  fireworks: 'fireworks',
  crown: 'crown',
  ring: 'ring',
  diamond: 'gem-stone',
  unicorn: 'unicorn',
  car: 'racing-car',
  yacht: 'motor-boat',
  rocket: 'rocket',
  carousel: 'carousel-horse',
  castle: 'castle',
}

/** The fireworks come on a square of night sky, which would stand out among gifts that are cut out. */
const withoutSky = (markup: string) =>
  markup
    .replace(/<path[^>]*d="M26\.296[^>]*>/g, '')
    .replace(/<g filter[^>]*><rect width="2\.055".*?<\/g>/, '')

/**
 * The sky is taken out of whatever has those shapes; other markup passes through withoutSky
 * unchanged.
 */
export const gifts = Object.entries(drawings).map(([name, drawing]) => ({
  file: `server/assets/gifts/${name}.webp`,
  markup: withoutSky(emoji(drawing, 200)),
  width: 200,
  height: 200,
}))
