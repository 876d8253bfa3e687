/*
 * Composes a 900 by 480 picture for each of the showcase's banners: a ground in the banner's own
 * colour, three things on pillars to the right, and title, line and button to the left. The file
 * name of the picture selects the words and things from the table, cutOut turns the things into
 * shapes, and a stage of its own gathers the parts. The markup is taken from the stage at the end,
 * once everything has been added. All banners are prepared at the same time and come back in the
 * showcase's order.
 */
import { banners } from '../../../server/shop/showcase'
import { headline, lettered, line } from '../lettering'
import { rays } from '../shapes'
import type { Picture } from '../studio'
import { cutOut } from './cutouts'
import { shading } from './drawings'
import { fit, openStage } from './stage'

/**
 * The pillars, things and texts below have fixed positions made for this size. Another width or
 * height would stretch the ground but leave them where they are.
 */
const width = 900
const height = 480

/** What stands on the banners, by their pictures: a line below the title, and three things from large to small. */
const displays: Record<string, [words: string, ...things: string[]]> = {
  'banner-fruit': ['现摘现发 甜到心里', 'watermelon', 'strawberry', 'mango'],
  'banner-digital': ['好声音 好画面', 'headphone', 'phone', 'smart-watch'],
  'banner-fashion': ['换上新季的颜色', 'handbag', 'high-heeled-shoe', 'womans-hat'],
  'banner-home': ['给日子添一点暖意', 'couch-and-lamp', 'potted-plant', 'teapot'],
  'banner-outdoor': ['装备齐了 说走就走', 'tent', 'bicycle', 'compass'],
}

/**
 * x is the middle of the pillar and top the height of its upper face; the body runs down to the
 * lower edge of the picture. With 640, 420 and 290 it begins at x 495, is 60 high, and its face is
 * an ellipse with radii of 145 and about 26. The fill refers to the gradient "pillar", which the
 * ground has to define in the same document.
 */
const pillar = (x: number, top: number, wide: number) =>
  `<path fill="url(#pillar)" d="M${x - wide / 2} ${top}v${height - top}h${wide}V${top}z"/><ellipse cx="${x}" cy="${top}" rx="${wide / 2}" ry="${wide / 11}" fill="#fff" opacity=".95"/>`

/** The wide pictures that the shops' homes begin with. Their upper part lies behind the title bar. */
export const bannerPictures = async (): Promise<Picture[]> =>
  Promise.all(
    banners.map(async ({ title, picture, background }) => {
      // Both ends have to go, hence the g flag: goods/banner-fruit.webp becomes banner-fruit. A
      // banner without an entry in the table throws here, because undefined can't be destructured.
      const [words, ...things] = displays[picture.replace(/^goods\/|\.webp$/g, '')]!
      // Promise.all keeps the order of the table, so the first thing is the large one, whichever
      // is cut out first.
      const [large, middle, small] = await Promise.all(things.map((thing) => cutOut(thing)))
      // The gradients for the whole banner are defined once here. "depth" runs from white on the
      // left to black on the right, so at 13 percent it lightens the side of the text and darkens
      // the other. Rays and circle share x 640 with the large pillar.
      const stage = openStage({
        floor: 0,
        ground: `<defs>${shading('depth', ['#fff', '#000'])}${shading('pillar', ['#ffffffd0', '#ffffff70', '#ffffff38'])}</defs>
          <rect width="${width}" height="${height}" fill="${background}"/><rect width="${width}" height="${height}" fill="url(#depth)" opacity=".13"/>
          <g fill="#fff" opacity=".12">${rays(640, 290, width, 18)}</g><circle cx="640" cy="276" r="196" fill="#fff" opacity=".24"/>`,
      })
      stage.add(pillar(640, 420, 290))
      // Each foot is 6 below the top given to its pillar: 426 for 420, 450 for 444, 442 for 436.
      // That point still lies within the ellipse of the pillar's face, so a pillar and its foot
      // have to be moved together.
      stage.stand(large!, { x: 640, size: fit(large!, 290, 290), foot: 426 })
      // These overlap the large pillar, which spans 495 to 785: the left one reaches from 373 to
      // 523, the right one from 736 to 896, just inside the edge at 900.
      stage.add(pillar(448, 444, 150) + pillar(816, 436, 160))
      stage.stand(small!, { x: 448, size: fit(small!, 124, 130), foot: 450 })
      stage.stand(middle!, { x: 816, size: fit(middle!, 146, 190), foot: 442 })
      // The button spans 50 to 220, so its words are anchored at the middle, 135. They take the
      // banner's background as their colour, to match the ground around the white button.
      stage.add(
        headline(48, 246, 76, title) +
          line(50, 300, 30, words) +
          `<rect x="50" y="332" width="170" height="54" rx="27" fill="#fff"/>${headline(135, 369, 27, '去看看', background, 'text-anchor="middle"')}`,
      )
      // The path keeps the folder and the ending that were cut off to find the entry in the table.
      return {
        file: `server/assets/${picture}`,
        width,
        height,
        quality: 80,
        markup: lettered(stage.markup(width, height)),
      }
    }),
  )
