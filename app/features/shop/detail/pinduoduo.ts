import type { PddGoods } from '#contract/shop/pinduoduo'
import { commissionOf, partOf } from '#contract/shop/rebateRules'
import { dataOrTell } from '@/common/failures'
import { $shop } from '@/common/http'
import { useSession } from '@/common/session'
import { keepTwoNum } from '@/common/texts'
import { now } from '@/kit/clock'
import { showToast } from '@/kit/messages'
import { shopServer } from '@/settings'
import { valid, type GoodsDetailOf } from './goodsDetail'

const failed = '数据异常'

/** What is told of a goods that the user has gone to buy. Money is yuan. */
export function choiceOf(goods: PddGoods) {
  const { goods_sign, min_group_price, min_normal_price, coupon_discount, promotion_rate } = goods
  return {
    goods_sign,
    promotion_rate: promotion_rate / 5000,
    commission: ((min_group_price - coupon_discount) * promotion_rate) / 500_000,
    min_group_price: min_group_price / 100,
    min_normal_price: min_normal_price / 100,
    coupon_discount: coupon_discount / 100,
    promotion_rate_real: promotion_rate / 1000,
  }
}

export const product = ({
  goods_sign = '',
  search_id,
  id: title,
}: Partial<Record<'goods_sign' | 'search_id' | 'id', string>>): GoodsDetailOf<PddGoods> => ({
  async load() {
    // The test list knows its goods by their titles only.
    if (title) return (await dataOrTell($shop('vendor/search', 'post', { keyword: title }), failed))?.[0]
    const asked = { goods_sign, search_id: search_id || undefined }
    const answer = await dataOrTell($shop('vendor/details', 'post', asked), failed)
    return answer?.goods_detail_response.goods_details[0]
  },

  async link(goods) {
    const { id: uid, openid } = useSession().userInfo.value
    const answer = await dataOrTell(
      $shop('vendor/generate', 'post', {
        goods_sign_list: goods.goods_sign.split(','),
        custom_parameters: {
          uid,
          time: now(),
          platform: 'app',
          openid,
          page_sign: 'pages/product/product',
        },
      }),
      failed,
    )
    const link = answer?.goods_promotion_url_generate_response.goods_promotion_url_list[0]
    if (!link) return
    const choice = { ...choiceOf(goods), url: link.we_app_info.page_path }
    return {
      launch: link.schema_url,
      web: link.url,
      leave: () =>
        dataOrTell($shop('vendor/vendor/leave', 'post', choice)).catch(() => showToast('保存操作异常')),
    }
  },

  show(goods, ratio) {
    const { min_group_price, min_normal_price, has_coupon, coupon_discount, has_mall_coupon } = goods
    const price = min_group_price - coupon_discount
    return {
      title: goods.goods_name,
      pictures: goods.goods_gallery_urls,
      video: goods.video_urls[0],
      price: {
        now: keepTwoNum(min_group_price),
        former: keepTwoNum(min_normal_price),
        ratio: min_group_price / min_normal_price,
      },
      sales: `销量: ${goods.sales_tip}`,
      coupon: has_coupon ? `领券可省${coupon_discount / 100}元` : '',
      figures: [
        { label: '券后价(元)', value: keepTwoNum(price) },
        {
          label: '约返佣金',
          value: `${keepTwoNum(partOf(commissionOf(price, goods.promotion_rate), ratio * 100))}元`,
        },
        has_coupon && {
          label: `优惠券(${goods.coupon_remain_quantity}张)`,
          value: `${coupon_discount / 100}元`,
          note: valid(goods.coupon_start_time, goods.coupon_end_time),
        },
        has_mall_coupon && {
          label: `店铺收藏券(${goods.mall_coupon_total_quantity}张)`,
          value: `${goods.mall_coupon_min_order_amount / 100}~${goods.mall_coupon_max_discount_amount / 100}元`,
          note: valid(goods.mall_coupon_start_time, goods.mall_coupon_end_time),
        },
      ].filter((figure) => !!figure),
      shop: {
        name: goods.mall_name,
        logo: goods.mall_img_url,
        facts: [`描述分:${goods.desc_txt}`, `服务分:${goods.serv_txt}`, `物流分:${goods.lgst_txt}`],
      },
      remarks: goods.unified_tags ? [{ label: '服务', tags: goods.unified_tags }] : [],
    }
  },

  footprint: (goods) => ({ ...goods, platform: 'pdd', checked: true }),
  code: ({ goods_sign }) =>
    `${shopServer}/pages/product/product?goods_sign=${encodeURIComponent(goods_sign)}`,
  app: '拼多多',
  missing: '跳转失败,请联系管理员！',
  home: '/pages/index/index',
  shareText: '分享好友',
})
