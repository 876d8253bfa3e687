import { readStored, removeStored, writeStored } from '@/kit/storage'

declare module '@/kit/storage' {
  interface StoredRecords {
    /** Purchases that were never answered, each with its name. The app may have been closed since. */
    unanswered: Purchase[]
  }
}

type Purchase = [wish: string, purchase_id: string]

/** More of them nobody comes back to. */
const KEPT = 50

const unanswered = () => readStored('unanswered') ?? []
const keep = (purchases: Purchase[]) =>
  purchases.length ? writeStored('unanswered', purchases.slice(-KEPT)) : removeStored('unanswered')

/** The names of purchases that wait for their answer. */
const underWay = new Set<string>()

/**
 * Buys something once: when the answer gets lost, the next try to buy the same has the same name, by which the
 * server knows it again. The goods say all that matters, also whom they are for.
 *
 *     await buy({ gift_id, number, obj_waste_id }, (gift) => $http('gift/viewuserbrushgifts', 'post', gift))
 */
export async function buy<Goods extends object, Reply>(
  goods: Goods,
  ask: (goods: Goods & { purchase_id: string }) => Promise<Reply>,
) {
  const wish = JSON.stringify(goods)
  // Whoever buys the same again before the answer wants two, and either answer may get lost.
  const known = unanswered().find(([bought, name]) => bought === wish && !underWay.has(name))
  const purchase_id = known?.[1] ?? crypto.getRandomValues(new Uint32Array(4)).join('-')
  if (!known) keep([...unanswered(), [wish, purchase_id]])
  underWay.add(purchase_id)
  try {
    const reply = await ask({ ...goods, purchase_id })
    keep(unanswered().filter(([, name]) => name !== purchase_id))
    return reply
  } finally {
    underWay.delete(purchase_id)
  }
}
