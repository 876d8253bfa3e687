import { ask as confirm } from '@/kit/messages'
import { draftKey, readDraft, writeDraft } from '@/kit/storage'
import { useSession } from './session'

/** What was never answered. The app may have been closed since. */
interface Purchase {
  name: string
  /** The goods of the first try, in JSON. */
  wish: string
  purchase_id: string
  /** When it was first asked for, by `Date.now()`. */
  at: number
}

/** How many are remembered: nobody comes back to the older ones. */
const KEPT = 50
/** In milliseconds. Whoever taps for the same so soon means the lost one; later it may have been undone. */
const SOON = 60_000

const unanswered = (key: string) => readDraft<{ purchases: Purchase[] }>(key).purchases ?? []
const keep = (key: string, purchases: Purchase[]) =>
  writeDraft(key, purchases.length ? { purchases: purchases.slice(-KEPT) } : {})

/** The ids of purchases that wait for their answer. */
const underWay = new Set<string>()

/**
 * Buys or publishes something once. The name tells what it is and whom it is for: until there is an answer, each try
 * under that name is the same purchase to the server, whatever else has changed. If a lost one turns out to have gone
 * through, the user hears so and says whether this is to be another.
 *
 *     await buy(`gift ${obj_waste_id}`, { gift_id, number, obj_waste_id }, (gift) =>
 *       $http('gift/viewuserbrushgifts', 'post', gift),
 *     )
 */
export async function buy<Goods extends object, Answer extends { code: number; msg: string; repeat?: true }>(
  name: string,
  goods: Goods,
  ask: (goods: Goods & { purchase_id: string }) => Promise<Answer>,
): Promise<Answer> {
  // By the time of the answer the user may have been signed out.
  const key = draftKey(useSession().userInfo.value.waste_id, 'purchases')
  const wish = JSON.stringify(goods)
  // Whoever buys the same again before the answer wants two, and either answer may get lost.
  const known = unanswered(key).find(
    (purchase) => purchase.name === name && !underWay.has(purchase.purchase_id),
  )
  const purchase_id = known?.purchase_id ?? crypto.getRandomValues(new Uint32Array(4)).join('-')
  if (!known) keep(key, [...unanswered(key), { name, wish, purchase_id, at: Date.now() }])
  underWay.add(purchase_id)
  try {
    const answer = await ask({ ...goods, purchase_id })
    keep(
      key,
      unanswered(key).filter((purchase) => purchase.purchase_id !== purchase_id),
    )
    const isSame = known?.wish === wish
    if (!answer.repeat || (isSame && Date.now() - known.at < SOON)) return answer
    if (await confirm(another)) return await buy(name, goods, ask)
    return isSame ? answer : { ...answer, code: 0, msg: '上次的已经成功' }
  } finally {
    underWay.delete(purchase_id)
  }
}

const another = {
  content: '上次的已经成功，只是没有收到回应。还要再来一次吗？',
  confirm: '再来一次',
  cancel: '不用了',
}
