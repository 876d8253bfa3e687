import type { TbGoods } from '#contract/shop/taobao'
import { timeOf } from '../clock'
import { addressOf } from '../media/addresses'
import { type Goods, itemPage } from './goods'
import { couponTimes, picturesFor, type Reader } from './reader'

/** Small makers have no brand. */
export const isBranded = ({ draw }: Goods) => draw('brand', 4) > 0

export function tbGoods(reader: Reader, goods: Goods): TbGoods {
  const { draw, coupon } = goods
  const pictures = picturesFor(reader, goods)
  const { start, end } = couponTimes(reader, goods)
  const score = (what: string) => (46 + draw(what, 5)) / 10
  return {
    id: goods.sku,
    goodsId: `tb${goods.sku}`,
    title: goods.title,
    dtitle: goods.shortTitle,
    mainPic: pictures[0]!,
    actualPrice: goods.finalPrice / 100,
    originalPrice: goods.listPrice / 100,
    monthSales: goods.sales,
    returnCashAmount: goods.redPacket / 100,
    imgs: pictures.join(),
    video: addressOf(goods.video, reader.origin),
    discounts: Math.round((goods.finalPrice / goods.listPrice) * 100) / 100,
    commissionRate: goods.commissionRate / 10,
    couponPrice: coupon / 100,
    couponTotalNum: goods.coupons,
    couponReceiveNum: goods.couponsTaken,
    couponStartTime: coupon ? timeOf(start) : '',
    couponEndTime: coupon ? timeOf(end) : '',
    couponConditions: String(8 + draw('level', 12)),
    shopName: goods.mall,
    brandName: isBranded(goods) ? goods.brand : '',
    descScore: score('description'),
    shipScore: score('delivery'),
    serviceScore: score('service'),
    desc: `${goods.shortTitle}，${coupon ? `领券立减${coupon / 100}元，` : ''}近30天已有${goods.sales}人下单，赠运费险。`,
    tbcid: goods.subcategory,
    itemLink: itemPage(goods, 'tb', reader.origin),
    xid: '',
    specialId: '',
    channelId: '',
  }
}
