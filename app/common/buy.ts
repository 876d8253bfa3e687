/** The names of purchases that were never answered, by what was bought. */
const unanswered = new Map<string, string[]>()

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
  const purchase_id = unanswered.get(wish)?.shift() ?? crypto.getRandomValues(new Uint32Array(4)).join('-')
  try {
    return await ask({ ...goods, purchase_id })
  } catch (failure) {
    unanswered.set(wish, [...(unanswered.get(wish) ?? []), purchase_id])
    throw failure
  }
}
