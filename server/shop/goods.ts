import { categories, type Product } from './products'
import { brandsOf, wordingOf } from './titles'

/** Categories count from 1, and their sub-categories from 100 times that number and 1. */
export const subcategoryId = (category: number, place: number) => category * 100 + place + 1

/** The outside shops, by the names that the shop pages call them. */
export const shopNames = { pdd: '拼多多', tb: '淘宝', jtt: '京东' }
export type ShopKey = keyof typeof shopNames

/** Something that a shop sells. Money is whole fen. */
export interface Goods {
  /** By which Pinduoduo knows it, and by which the others do. It is the same in all shops. */
  sign: string
  sku: number
  title: string
  shortTitle: string
  category: number
  subcategory: number
  categoryName: string
  subcategoryName: string
  /** Places in the bucket, the main one first. */
  pictures: string[]
  /** Empty where there is none. */
  video: string
  /** Without any discount; without the coupon; and with all. */
  listPrice: number
  price: number
  finalPrice: number
  /** 0: there is none. */
  coupon: number
  coupons: number
  couponsTaken: number
  /** Of the final price, per mille. */
  commissionRate: number
  redPacket: number
  sales: number
  brand: string
  mall: string
  /** The lists still have it, but nobody can buy it any more. */
  isGone?: boolean
  /** Draws the same numbers again each time: whatever else a record needs. */
  draw: (what: string, below: number) => number
}

/** A goods on the web, as it is found without anybody's link. */
export const itemPage = ({ sku }: Goods, shop: ShopKey, origin: string) =>
  `${origin}/shop/goods/${shop}/${sku}.html`

/** A number that looks drawn by lot, yet is the same for the same text. Each record takes a dozen, so it is a quick one. */
function lot(text: string, below: number) {
  let mixed = 0x811c9dc5
  for (let i = 0; i < text.length; i++) mixed = Math.imul(mixed ^ text.charCodeAt(i), 0x01000193)
  // Texts that differ little have numbers that differ little up to here.
  mixed = Math.imul(mixed ^ (mixed >>> 16), 0x85ebca6b)
  mixed = Math.imul(mixed ^ (mixed >>> 13), 0xc2b2ae35)
  return ((mixed ^ (mixed >>> 16)) >>> 0) % below
}

/** What the packs of a product cost. Small things come by the dozen. */
const factors = (price: number) => (price < 60 ? [1, 0.45, 1.7, 2.6] : [1, 0.8, 1.2, 1.5])

/** A price as shops like it: 5.90, 39 or 1299 yuan. */
function charming(yuan: number) {
  if (yuan < 20) return Math.max(1, Math.round(yuan)) * 100 - 10
  return (Math.round(yuan / 10) * 10 - 1) * 100
}

const couponValues = [1, 2, 3, 5, 10, 15, 20, 30, 50, 100, 200]

/** The goods that people compare the texts of the pages with, and some that are listed but gone. */
const known: Record<string, Partial<Goods>> = {
  'pdd badminton-racket-1': { listPrice: 129_00, price: 99_00, coupon: 20_00, commissionRate: 200 },
  'pdd toy-train-2': { isGone: true },
  'tb toy-train-2': { isGone: true },
  'jtt toy-train-2': { isGone: true },
}

/** `scripts/make-films.ts` makes the videos. */
export const filmed = ['badminton-racket', 'teddy-bear', 'strawberries', 'suitcase', 'lipstick']

function makeGoods(shop: ShopKey, product: Product, pack: number, category: number, place: number): Goods {
  const { name: categoryName, subcategories } = categories[category - 1]!
  const subcategoryName = subcategories[place]!.name
  const sign = `${product.key}-${pack + 1}`
  const draw = (what: string, below: number) => lot(`${shop} ${sign} ${what}`, below)

  const brand = brandsOf(categoryName)[lot(sign, 4)]!
  const { praise, packs } = wordingOf(categoryName, subcategoryName)
  const first = lot(sign, praise.length)
  const words = [product.extra, praise[first], praise[(first + 1 + pack) % praise.length]].filter(
    (word, i, all) => word && all.indexOf(word) === i,
  )
  const shortTitle = `${brand}${product.name}`

  const price = charming(product.price * factors(product.price)[pack]! * (0.95 + draw('price', 11) / 100))
  const fitting = couponValues.filter((yuan) => yuan * 100 <= price * 0.3)
  const offer = {
    price,
    listPrice: charming((price / 100) * (1.25 + draw('former price', 60) / 100)),
    // Every fourth goods has no coupon.
    coupon: draw('coupon', 4) ? (fitting[Math.max(0, fitting.length - 1 - draw('value', 3))] ?? 0) * 100 : 0,
    commissionRate: [50, 80, 100, 150, 200, 250, 300][draw('commission', 7)]!,
    ...known[`${shop} ${sign}`],
  }
  const coupons = offer.coupon && 1000 * (1 + draw('coupons', 50))
  const photos = [`${product.key}`, `${product.key}-2`, `${product.key}-3`].map(
    (name) => `goods/${name}.webp`,
  )
  // Packs of one product look different in a list.
  const main = pack % photos.length
  return {
    sign,
    sku: 100_000_000 + lot(sign, 900_000_000),
    brand,
    shortTitle,
    category,
    title: `${shortTitle}${words.join('')} ${packs[pack]}`,
    subcategory: subcategoryId(category, place),
    categoryName,
    subcategoryName,
    pictures: [...photos.slice(main), ...photos.slice(0, main)],
    video: filmed.includes(product.key) ? `videos/goods-${product.key}.mp4` : '',
    ...offer,
    finalPrice: offer.price - offer.coupon,
    coupons,
    couponsTaken: coupons && draw('taken', coupons),
    redPacket: draw('red packet', 3) ? 0 : 50 * (1 + draw('packet', 12)),
    sales: Math.round(10 ** (1.6 + draw('sales', 3600) / 1000)),
    mall: `${brand}${['旗舰店', '专营店', '工厂店'][lot(brand, 3)]}`,
    draw,
  }
}

/** Each product in all its packs. */
export const goodsOf = (shop: ShopKey) =>
  categories.flatMap(({ subcategories }, category) =>
    subcategories.flatMap(({ products }, place) =>
      products.flatMap((product) =>
        factors(product.price).map((_, pack) => makeGoods(shop, product, pack, category + 1, place)),
      ),
    ),
  )
