import type { Sent } from '#contract/call'
import type { ShopCalls } from '#contract/calls'
import { unionPrice, type JdFlags, type JdUnionGoods, type JttGoods } from '#contract/shop/jd'
import { commissionOf, rebateOf } from '#contract/shop/rebateRules'
import { dataOrTell } from '@/common/failures'
import { $shop } from '@/common/http'
import { useSession } from '@/common/session'
import { keepTwoNum } from '@/common/texts'
import { showToast } from '@/kit/messages'
import { jdPositionId, jdUnionId } from '@/settings'
import { valid, type GoodsDetailOf, type GoodsLink } from './goodsDetail'

// JD's goods come in two records, each with a page of its own.

type Query = Partial<Record<'keyword' | 'skuIds', string>>
type Sending<Path extends keyof ShopCalls> = Sent<ShopCalls[Path]>

/** The address that opens a link in JD's app. */
export function jdAppLink(url: string) {
  const params = { category: 'jump', des: 'getCoupon', url, sourceType: 'PCUBE_CHANNEL' }
  return `openApp.jdMobile://virtual?params=${encodeURI(JSON.stringify(params))}`
}

/** Further pictures of a goods. No page shows them, so none waits for them or lacks something without them. */
const askForDetails = (asked: Sending<'jtt/jttdetail'>) =>
  void dataOrTell($shop('jtt/jttdetail', 'post', asked)).catch(() => undefined)

async function linkTo(
  asked: Sending<'jtt/jttgoodslink'>,
  choice: Sending<'jtt/jttleave'>,
): Promise<GoodsLink | undefined> {
  const answer = await dataOrTell($shop('jtt/jttgoodslink', 'post', asked))
  if (!answer) return
  return {
    launch: jdAppLink(answer.link),
    browser: answer.link,
    web: answer.link,
    leave: () => dataOrTell($shop('jtt/jttleave', 'post', choice)).catch(() => showToast('异常错误')),
  }
}

const flags: [keyof JdFlags, string][] = [
  ['is_flagship_store', '官方旗舰'],
  ['is_good_shop', '京东好店'],
  ['is_jd_market', '京东超市'],
  ['is_import', '京东国际'],
  ['is_bug_goods', '漏洞单'],
  ['is_remote_post', '偏远地区包邮'],
  ['isHot', '爆款'],
]

function remarksOn(goods: JttGoods | JdUnionGoods) {
  const tags = flags.filter(([flag]) => goods[flag] === 1).map(([, tag]) => tag)
  const reviews = { label: '评价', text: `(${goods.comments}) 好评率 ${goods.goodCommentsShare}%` }
  return tags.length ? [{ tags }, reviews] : [reviews]
}

/** What the user gets back of a commission, which is given in fen: of JD everybody the same part. */
const rebate = (commission: number) => ({
  label: '约返佣金',
  value: `${keepTwoNum(rebateOf('jd_order', commission))}元`,
})

const shared = {
  app: '京东',
  missing: '本机未检测到京东客户端，是否打开浏览器访问页面？',
} as const

export const jt_detail = ({ keyword = '', skuIds = keyword }: Query): GoodsDetailOf<JttGoods> => ({
  ...shared,
  async load() {
    const asked = { keyword: skuIds, skuIds }
    askForDetails(asked)
    const found = await dataOrTell($shop('jtt/jttgoodslist', 'post', asked))
    if (found && !found[0]) showToast('数据获取异常')
    return found?.[0]
  },

  link(goods) {
    const { id: user_id } = useSession().userInfo.value
    const { goods_id, goods_name, cid3, shop_id, shop_name: shopName, discount_link } = goods
    return linkTo(
      {
        unionid: jdUnionId,
        positionid: user_id,
        subUnionId: `${user_id}_app`,
        gid: goods_id,
        coupon_url: discount_link ?? '',
      },
      { user_id, goods_id, goods_name, cid3, shop_id, shopName },
    )
  },

  show(goods) {
    const { final_price, goods_price } = goods
    const score = JSON.parse(goods.score) as Record<string, number>
    return {
      title: goods.goods_name,
      pictures: (JSON.parse(goods.imageList) as { url: string }[]).map(({ url }) => url),
      video: goods.jd_videoList?.[0],
      price: { now: final_price, former: goods_price, ratio: final_price / goods_price },
      sales: `30天销量:${goods.inOrderCount30Days}`,
      figures: [
        { label: '券后价', value: `${final_price}元` },
        rebate(commissionOf(final_price * 100, goods.commissionShare * 10)),
        goods.discount_count > 0 && {
          label: `优惠券(${goods.discount_count}张)`,
          value: `${goods.discount_price}元/张`,
          note: valid(goods.get_start_time, goods.get_end_time),
        },
      ].filter((figure) => !!figure),
      shop: {
        name: goods.shop_name,
        facts: [
          `品牌：${goods.brandName}`,
          `店铺星级:${score.scoreRankRateGrade}`,
          `商品分:${score.userEvaluateScore}`,
          `物流分:${score.logisticsLvyueScore}`,
          `售后分:${score.afterServiceScore}`,
        ],
      },
      remarks: remarksOn(goods),
    }
  },

  footprint: (goods) => ({ ...goods, platform: 'jtt', checked: true }),
  title: ({ short_name }) => short_name,
  code({ goods_id }) {
    const { id, openid } = useSession().userInfo.value
    return `/pages/jtt/jt_detail?keyword=${goods_id}&search_id=${id}&openid=${openid}`
  },
  home: '/pages/jtt/jt_index',
  shareText: '分享好友',
})

export const jt_search_detail = ({ keyword = '', skuIds = keyword }: Query): GoodsDetailOf<JdUnionGoods> => ({
  ...shared,
  async load() {
    const asked = { keyword: skuIds, skuIds, pageSize: '1' }
    askForDetails(asked)
    return (await dataOrTell($shop('jtt/jttsearch', 'post', asked)))?.[0]
  },

  link: ({ skuId, goods_link: url, commissionshare, discount_price, discount_link }) =>
    linkTo(
      {
        unionid: jdUnionId,
        positionid: jdPositionId,
        gid: skuId,
        coupon_url: discount_link ?? '',
        chainType: 1,
      },
      { goods_id: skuId, url, commissionshare, discount_price },
    ),

  show(goods) {
    const { priceInfo, commissionInfo, shopInfo, categoryInfo: path } = goods
    const { couponList } = goods.couponInfo
    const price = priceInfo ? unionPrice(priceInfo) : 0
    return {
      title: goods.skuName,
      pictures: goods.imageInfo.imageList.map(({ url }) => url),
      price: priceInfo && {
        now: price,
        former: priceInfo.goods_price,
        ratio: price / priceInfo.goods_price,
      },
      sales: `30天销量:${goods.inOrderCount30Days}`,
      figures: [
        couponList.length > 0 && { label: '券后价', value: `${price}元` },
        commissionInfo && rebate((commissionInfo.couponCommission || 0) * 100),
        ...couponList
          .filter(({ isBest }) => isBest === 1)
          .map(({ discount_price, useStartTime, useEndTime }) => ({
            label: '优惠券',
            value: `${discount_price}元/张`,
            note: valid(useStartTime, useEndTime),
          })),
      ].filter((figure) => !!figure),
      shop: {
        name: shopInfo?.shopName ?? '',
        facts: [
          `品牌：${goods.brandName}`,
          ...(path ? [`所属类目:${path.cid1Name}>${path.cid2Name}>${path.cid3Name}`] : []),
        ],
      },
      remarks: remarksOn(goods),
    }
  },

  footprint: (goods) => ({ ...goods, platform: 'jtt', checked: true }),
  title: ({ skuName }) => skuName,
  code: ({ skuId }) =>
    `/pages/jtt/jt_search_detail?keyword=${skuId}&search_id=${useSession().userInfo.value.id}`,
  home: '/pages/index/index',
  buyText: '立即购买',
  shareText: '推广赚钱',
})
