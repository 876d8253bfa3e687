import type { ShopItem } from '#contract/stars'

type Item = [id: number, name: string, title: string, use_day: number, price: number, currency: 0 | 1 | 2]

/** What the star shop offers, by the kinds of its tabs; `name` is that of the picture. Ids stay for good. */
const shelves: Record<number, Item[]> = {
  1: [
    [1, 'gift-card', '心意券', 7, 300, 0],
    [2, 'name-card', '改名卡', 30, 800, 0],
    [3, 'rocket-card', '经验加速卡', 3, 500, 0],
    [4, 'room-card', '房间置顶卡', 1, 12, 2],
  ],
  2: [
    [5, 'frame', '星河头像框', 30, 1200, 0],
    [6, 'bubble', '晚霞聊天气泡', 30, 900, 0],
    [7, 'comet', '流星进场特效', 15, 60, 2],
  ],
  3: [
    [8, 'horn', '全站小喇叭', 7, 200, 0],
    [9, 'dice', '幸运骰子', 30, 20, 1],
    [10, 'bottle', '许愿瓶', 7, 150, 0],
  ],
}

const itemOf = ([id, name, title, use_day, conversion_price, currency]: Item): ShopItem => ({
  id,
  title,
  use_day,
  conversion_price,
  currency,
  icon: `/assets/shop/${name}.png`,
})

const items = new Map(Object.entries(shelves).map(([kind, shelf]) => [Number(kind), shelf.map(itemOf)]))
const allItems = [...items.values()].flat()

/** The items of a kind, or all. */
export const shopItems = (kind?: number) => (kind === undefined ? allItems : (items.get(kind) ?? []))

export const shopItem = (id: number) => allItems.find((item) => item.id === id)!
