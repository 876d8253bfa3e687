import { draftKey, readDraft, writeDraft } from '@/kit/storage'
import { useSession } from './session'

/** What was never answered. The app may have been closed since. */
interface Purchase {
  wish: string
  purchase_id: string
  /** When it was asked for, by `Date.now()`. */
  at: number
}

/** How many are remembered: nobody comes back to the older ones. */
const KEPT = 50
/** In milliseconds. Whoever buys the same so long after a lost answer wants another one. */
const HOUR = 3_600_000

const unanswered = (key: string) => readDraft<{ purchases: Purchase[] }>(key).purchases ?? []
const keep = (key: string, purchases: Purchase[]) =>
  writeDraft(key, purchases.length ? { purchases: purchases.slice(-KEPT) } : {})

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
  lasts = HOUR,
) {
  // By the time of the answer the user may have been signed out.
  const key = draftKey(useSession().userInfo.value.waste_id, 'purchases')
  const wish = JSON.stringify(goods)
  const since = Date.now() - lasts
  // Whoever buys the same again before the answer wants two, and either answer may get lost.
  const known = unanswered(key).find(
    (purchase) => purchase.wish === wish && purchase.at > since && !underWay.has(purchase.purchase_id),
  )
  const purchase_id = known?.purchase_id ?? crypto.getRandomValues(new Uint32Array(4)).join('-')
  if (!known) keep(key, [...unanswered(key), { wish, purchase_id, at: Date.now() }])
  underWay.add(purchase_id)
  try {
    const reply = await ask({ ...goods, purchase_id })
    keep(
      key,
      unanswered(key).filter((purchase) => purchase.purchase_id !== purchase_id),
    )
    return reply
  } finally {
    underWay.delete(purchase_id)
  }
}
