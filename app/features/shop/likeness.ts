// What the list of similar goods at Pinduoduo is opened with.

interface Likeness {
  goods_sign_list: string[]
  limit: string
  /** How many goods to leave out. */
  offset: number
  channel_type: string
}

/** The way to goods that are like another one. */
export function similarTo(goods_sign: string, offset = 0) {
  const likeness: Likeness = {
    limit: '20',
    offset,
    channel_type: '3',
    goods_sign_list: goods_sign.split(','),
  }
  return { to: '/pages/product/likeList', query: { param: JSON.stringify(likeness) } }
}

/** Nothing for any other text. */
export function likenessOf(text = '') {
  try {
    const { goods_sign_list, limit, offset, channel_type } = JSON.parse(text) as Likeness
    return { goods_sign_list, limit, offset, channel_type }
  } catch {
    return undefined
  }
}
