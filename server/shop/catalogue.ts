import { Refusal } from '../answer'
import { type Goods, goodsOf, type ShopKey, subcategoryId } from './goods'
import { categories, type Product } from './products'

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

/** Everything that one shop sells, the same after each start, found by its keys and by its places. */
class Catalogue {
  readonly all: Goods[]
  private readonly bySign: Map<string, Goods>
  private readonly bySku: Map<number, Goods>
  private readonly shelves = new Map<number, Goods[]>()

  constructor(key: ShopKey) {
    // All kinds of things, one after the other.
    this.all = goodsOf(key).toSorted((one, other) => one.draw('place', 1e9) - other.draw('place', 1e9))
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
    if (single) return single.isGone ? [] : [single]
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

export function expectGoods(shop: ShopKey, key: string | number) {
  const goods = shops[shop].find(key)
  if (!goods || goods.isGone) throw new Refusal('商品已下架')
  return goods
}
