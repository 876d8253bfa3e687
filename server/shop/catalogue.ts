import { createHash } from 'node:crypto'
import { categories, type Product } from './products'
import { brandsOf, wordingOf } from './titles'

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

/** A number that looks drawn by lot, yet is the same for the same text. */
export const lot = (text: string, below: number) =>
  createHash('sha256').update(text).digest().readUInt32LE() % below

/** Categories count from 1, and their sub-categories from 100 times that number and 1. */
const subcategoryId = (category: number, place: number) => category * 100 + place + 1

export const categoryTree = categories.map(({ name, subcategories }, place) => ({
  id: place + 1,
  name,
  picture: pictureOf(subcategories[0]!.products[0]!),
  subcategories: subcategories.map(({ name, products }, i) => ({
    id: subcategoryId(place + 1, i),
    name,
    picture: pictureOf(products.at(-1)!),
  })),
}))

function pictureOf({ key }: Product) {
  return `goods/${key}.webp`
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

function goodsOf(shop: ShopKey, product: Product, pack: number, category: number, place: number): Goods {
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
    ...{ sign, sku: 100_000_000 + lot(sign, 900_000_000), brand, shortTitle, category },
    title: `${shortTitle}${words.join('')} ${packs[pack]}`,
    subcategory: subcategoryId(category, place),
    ...{ categoryName, subcategoryName },
    pictures: [...photos.slice(main), ...photos.slice(0, main)],
    video: '',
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

/** Everything that one shop sells, the same after each start, found by its keys and by its places. */
class Catalogue {
  readonly all: Goods[]
  private readonly bySign: Map<string, Goods>
  private readonly bySku: Map<number, Goods>
  private readonly shelves = new Map<number, Goods[]>()

  constructor(readonly key: ShopKey) {
    this.all = categories
      .flatMap(({ subcategories }, category) =>
        subcategories.flatMap(({ products }, place) =>
          products.flatMap((product) =>
            [0, 1, 2, 3].map((pack) => goodsOf(key, product, pack, category + 1, place)),
          ),
        ),
      )
      // All kinds of things, one after the other.
      .toSorted((one, other) => one.draw('place', 1e9) - other.draw('place', 1e9))
    this.bySign = new Map(this.all.map((goods) => [goods.sign, goods]))
    this.bySku = new Map(this.all.map((goods) => [goods.sku, goods]))
    for (const goods of this.all)
      for (const id of [goods.category, goods.subcategory])
        this.shelves.set(id, [...(this.shelves.get(id) ?? []), goods])
  }

  find = (key: string | number) => this.bySign.get(String(key)) ?? this.bySku.get(Number(key))

  /** The goods of a category or a sub-category; of all with 0. */
  shelf = (id: number) => (id ? (this.shelves.get(id) ?? []) : this.all)

  /** Every third goods, others for each name. */
  pick = (name: string) => this.all.filter(({ draw }) => !draw(name, 3))

  /** Those with all the words, the most sold first. */
  search(text: string) {
    const words = text.toLowerCase().split(/\s+/).filter(Boolean)
    if (!words.length) return []
    const single = this.find(text.trim())
    if (single) return [single]
    return this.all
      .filter((goods) => {
        const title = `${goods.title} ${goods.categoryName} ${goods.subcategoryName}`.toLowerCase()
        return words.every((word) => title.includes(word))
      })
      .toSorted(highest('sales'))
  }

  /** Goods that are like another one, the most alike first. */
  like(goods: Goods) {
    const near = this.shelf(goods.subcategory).filter((one) => one !== goods)
    return [...near, ...this.shelf(goods.category).filter((one) => one.subcategory !== goods.subcategory)]
  }
}

type Measure = 'sales' | 'price' | 'finalPrice' | 'commissionRate' | 'redPacket' | 'couponsTaken'
export const lowest = (measure: Measure) => (one: Goods, other: Goods) => one[measure] - other[measure]
export const highest = (measure: Measure) => (one: Goods, other: Goods) => other[measure] - one[measure]

export const isIn = (category: number) => (goods: Goods) =>
  !category || goods.category === category || goods.subcategory === category

export const rowsOn = (goods: Goods[], page: number, size: number) =>
  goods.slice((page - 1) * size, page * size)

export const shops = {
  pdd: new Catalogue('pdd'),
  tb: new Catalogue('tb'),
  jtt: new Catalogue('jtt'),
}
