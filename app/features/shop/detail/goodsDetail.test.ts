import type { JdUnionGoods, JttGoods } from '#contract/shop/jd'
import type { PddGoods } from '#contract/shop/pinduoduo'
import type { TbGoods } from '#contract/shop/taobao'
import { expect, it } from 'vitest'
import { goodsPageIn, type ShownGoods } from './goodsDetail'
import { jdAppLink, jt_detail, jt_search_detail } from './jd'
import { choiceOf, product } from './pinduoduo'
import { tb_detail } from './taobao'

const pdd = (record: Partial<PddGoods>) =>
  ({
    goods_gallery_urls: [],
    video_urls: [],
    min_group_price: 990,
    min_normal_price: 1980,
    has_coupon: true,
    coupon_discount: 300,
    promotion_rate: 200,
    ...record,
  }) as unknown as PddGoods
const tb = (record: Partial<TbGoods>) =>
  ({ imgs: '', couponStartTime: '', couponEndTime: '', ...record }) as TbGoods
const jtt = (record: Partial<JttGoods>) => ({ imageList: '[]', score: '{}', ...record }) as JttGoods
const jdUnion = (record: Partial<JdUnionGoods>) =>
  ({ imageInfo: { imageList: [] }, couponInfo: { couponList: [] }, ...record }) as unknown as JdUnionGoods

const figure = (shown: ShownGoods, name: string) =>
  shown.figures.find(({ label }) => label.startsWith(name))?.value

it.each<[string, ShownGoods, string]>([
  ['on the price after the coupon', product({}).show(pdd({}), 0.5), '0.69元'],
  [
    'of 79 yuan at Pinduoduo',
    product({}).show(pdd({ min_group_price: 9900, coupon_discount: 2000 }), 0.4),
    '6.32元',
  ],
  ['at Taobao', tb_detail({}).show(tb({ actualPrice: 20, commissionRate: 30 }), 0.5), '3.00元'],
  [
    'at JD, whatever the part of the user',
    jt_detail({}).show(jtt({ final_price: 59.9, commissionShare: 10 }), 0.4),
    '1.20元',
  ],
  [
    'at JD Union, whatever the part of the user',
    jt_search_detail({}).show(jdUnion({ commissionInfo: { couponCommission: 3.5 } }), 0.9),
    '0.70元',
  ],
  [
    'at JD Union without a commission',
    jt_search_detail({}).show(jdUnion({ commissionInfo: { couponCommission: 0 } }), 0.9),
    '0.00元',
  ],
  // Shops pay whole cents, of which the user gets a part.
  [
    'as it is paid by Pinduoduo',
    product({}).show(pdd({ min_group_price: 1190, coupon_discount: 0, promotion_rate: 150 }), 0.4),
    '0.72元',
  ],
  [
    'as it is paid by Taobao',
    tb_detail({}).show(tb({ actualPrice: 7.9, commissionRate: 15 }), 0.4),
    '0.48元',
  ],
  ['as it is paid by JD', jt_detail({}).show(jtt({ final_price: 16.9, commissionShare: 25 }), 0.4), '0.85元'],
])('promises a rebate %s', (_, shown, rebate) => {
  expect(figure(shown, '约返佣金')).toBe(rebate)
})

it('tells of a choice in yuan and whole rates', () => {
  expect(choiceOf(pdd({}))).toMatchObject({
    commission: 0.276,
    promotion_rate: 0.04,
    promotion_rate_real: 0.2,
    min_group_price: 9.9,
    min_normal_price: 19.8,
    coupon_discount: 3,
  })
})

it('shows coupons only where there are some', () => {
  expect(product({}).show(pdd({ coupon_discount: 350 }), 1).coupon).toBe('领券可省3.5元')
  const bare = product({}).show(pdd({ has_coupon: false, coupon_discount: 0 }), 1)
  expect([bare.coupon, figure(bare, '优惠券')]).toEqual(['', undefined])
  expect(figure(tb_detail({}).show(tb({ couponTotalNum: 0 }), 1), '优惠券')).toBeUndefined()

  const dates = { useStartTime: 1, useEndTime: 1 }
  const couponList = [
    { isBest: 0, discount_price: 5, ...dates },
    { isBest: 1, discount_price: 9, ...dates },
  ]
  const { figures } = jt_search_detail({}).show(jdUnion({ couponInfo: { couponList } }), 1)
  expect(figures.map(({ value }) => value)).toContain('9元/张')
  expect(figures.map(({ value }) => value)).not.toContain('5元/张')
})

it('asks JD Union for the price without a coupon where there is none', () => {
  const priceInfo = { lowestCouponPrice: 0, lowestprice: 59.9, goods_price: 119.8 }
  const shown = jt_search_detail({}).show(jdUnion({ priceInfo }), 1)
  expect(shown.price).toEqual({ now: 59.9, former: 119.8, ratio: 0.5 })
  expect(figure(shown, '券后价')).toBeUndefined()
})

it('encodes what the app of JD opens as a whole address', () => {
  expect(jdAppLink('https://u.jd/a?b=1#c')).toBe(
    'openApp.jdMobile://virtual?params=%7B%22category%22:%22jump%22,%22des%22:%22getCoupon%22,' +
      '%22url%22:%22https://u.jd/a?b=1#c%22,%22sourceType%22:%22PCUBE_CHANNEL%22%7D',
  )
})

it.each([
  ['https://a.cn/shop/pages/product/product?goods_sign=a', '/pages/product/product?goods_sign=a'],
  ['/pages/jtt/jt_search_detail?keyword=1&search_id=2', '/pages/jtt/jt_search_detail?keyword=1&search_id=2'],
  ['/pages/set/rule?code=policy', undefined],
  ['123', undefined],
])('finds the page of a goods in %s', (text, page) => expect(goodsPageIn(text)).toBe(page))
