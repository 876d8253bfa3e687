import { ask as confirm } from '@/kit/messages'
import { draftKey, readDraft, writeDraft } from '@/kit/storage'
import { useSession } from './session'

/** What was never answered. The app may have been closed since. */
interface Purchase {
  name: string
  /** The goods of the first try, in JSON. */
  wish: string
  purchase_id: string
}

/** How many are remembered: nobody comes back to the older ones. */
const KEPT = 50

const unanswered = (key: string) => readDraft<{ purchases: Purchase[] }>(key).purchases ?? []
const keep = (key: string, purchases: Purchase[]) =>
  writeDraft(key, purchases.length ? { purchases: purchases.slice(-KEPT) } : {})

/** The ids of purchases that wait for their answer. */
const underWay = new Set<string>()

type Ask<Goods, Answer> = (goods: Goods & { purchase_id: string }) => Promise<Answer>

async function attempt<Goods extends object, Answer>(
  name: string,
  goods: Goods,
  ask: (goods: Goods & { purchase_id: string }, first: Goods, forget: () => void) => Promise<Answer>,
) {
  // By the time of the answer the user may have been signed out.
  const key = draftKey(useSession().userInfo.value.waste_id, 'purchases')
  const wish = JSON.stringify(goods)
  // Whoever buys the same again before the answer wants two, and either answer may get lost.
  const known = unanswered(key).find(
    (purchase) => purchase.name === name && !underWay.has(purchase.purchase_id),
  )
  const purchase_id = known?.purchase_id ?? crypto.getRandomValues(new Uint32Array(4)).join('-')
  if (!known) keep(key, [...unanswered(key), { name, wish, purchase_id }])
  const forget = () =>
    keep(
      key,
      unanswered(key).filter((purchase) => purchase.purchase_id !== purchase_id),
    )
  underWay.add(purchase_id)
  try {
    return await ask({ ...goods, purchase_id }, JSON.parse(known?.wish ?? wish) as Goods, forget)
  } finally {
    underWay.delete(purchase_id)
  }
}

/**
 * Buys or publishes something once. The name tells what it is and whom it is for: until there is an answer, each try
 * under that name is the same purchase to the server, whatever else has changed. If a lost one turns out to have gone
 * through, the user hears so and says whether this is to be another. Whoever wants none gets what is `paid`. Where
 * the page then `leadsOn` to that, their next one is another.
 *
 *     await buy(`gift ${obj_waste_id}`, { gift_id, number, obj_waste_id }, (gift) =>
 *       $http('gift/viewuserbrushgifts', 'post', gift),
 *     )
 */
export const buy = <Goods extends object, Answer extends { code: number; msg: string; repeat?: true }>(
  name: string,
  goods: Goods,
  ask: Ask<Goods, Answer>,
  { leadsOn = false } = {},
): Promise<Answer & { paid?: Goods }> =>
  attempt(name, goods, async (wish, paid, forget) => {
    const answer = await ask(wish)
    const isSame = JSON.stringify(paid) === JSON.stringify(goods)
    if (answer.repeat && !(await confirm(isSame ? another : different))) {
      // Where the page stays, so does what has changed since, and the next tap asks again.
      if (isSame || leadsOn) forget()
      return { ...answer, code: isSame ? answer.code : 0, msg: '上次的已经成功', paid }
    }
    forget()
    return answer.repeat ? buy(name, goods, ask, { leadsOn }) : answer
  })

const another = {
  content: '上次的已经成功，只是没有收到回应。还要再来一次吗？',
  confirm: '再来一次',
  cancel: '不用了',
}
const different = {
  ...another,
  content: '上次的已经成功，只是没有收到回应。这次的和上次不同，还要继续吗？',
  confirm: '继续',
}

/**
 * The same for what there can't be another of, such as a share of a red packet, and for what only the answer brings,
 * such as further photos: there a late answer is as good as the first. The name also tells what is wanted,
 * unless the server takes a changed wish in place of the first.
 */
export const doOnce = <Goods extends object, Answer>(name: string, goods: Goods, ask: Ask<Goods, Answer>) =>
  attempt(name, goods, async (wish, _, forget) => {
    const answer = await ask(wish)
    forget()
    return answer
  })
