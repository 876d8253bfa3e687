import type { Answer } from '#contract/call'
import { fromJson } from '#contract/jsonText'
import type { OldJdAnswer, OldJdGoods } from '#contract/shop/jd'
import { dataOrTell } from '@/common/failures'
import { showToast } from '@/kit/messages'
import type { GoodsRecord } from './goodsList'

/** The goods of the older JD service, whose answer has a code of its own. Without them the user reads why. */
export async function oldJdData(call: Promise<Answer<OldJdAnswer>>) {
  const answer = fromJson((await dataOrTell(call)) ?? '')
  if (answer?.code === 200) return answer.data
  showToast(answer?.message)
}

export const oldJdRecord: GoodsRecord<OldJdGoods> = {
  idOf: ({ skuId }) => skuId,
  show: ({ skuName, priceInfo, imageInfo }) => ({
    picture: imageInfo.imageList[0]?.url ?? '',
    title: skuName,
    price: priceInfo.lowestCouponPrice,
    former: priceInfo.lowestPrice,
  }),
  open({ skuId, priceInfo, shopInfo, inOrderCount30Days }) {
    const { lowestCouponPrice, lowestPrice } = priceInfo
    const shop = encodeURIComponent(shopInfo?.shopName ?? '')
    const prices = `couponprice=${lowestCouponPrice}&price=${lowestPrice}`
    return `/pages/detail/jd_detail?skuid=${skuId}&${prices}&shopname=${shop}&count=${inOrderCount30Days}`
  },
}
