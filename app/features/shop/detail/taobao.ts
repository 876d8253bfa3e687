import { commissionOf, partOf } from '#contract/shop/rebateRules'
import type { TbGoods } from '#contract/shop/taobao'
import { dataOrTell } from '@/common/failures'
import { $shop } from '@/common/http'
import { useSession } from '@/common/session'
import { keepTwoNum, mouth } from '@/common/texts'
import IconLook from '~icons/fluent-emoji-flat/backhand-index-pointing-right'
import type { GoodsDetailOf } from './goodsDetail'

/** In fen. */
const commissionOn = ({ actualPrice, commissionRate }: TbGoods) =>
  commissionOf(actualPrice * 100, commissionRate * 10)

export const tb_detail = ({
  keyword = '',
  id = keyword,
  goodsId = '',
}: Partial<Record<'keyword' | 'id' | 'goodsId', string>>): GoodsDetailOf<TbGoods> => ({
  load: () => dataOrTell($shop('dataoke/tbdetail', 'post', { id, goodsId }), '数据获取异常'),

  async link(goods) {
    const { id: user_id, openid } = useSession().userInfo.value
    const { goodsId, xid, specialId, channelId } = goods
    const externalId = JSON.stringify({ user_id, openid })
    const link = await dataOrTell(
      $shop('dataoke/tblink', 'post', { goodsId, externalId, xid, specialId, channelId }),
    )
    if (!link) return
    const { tbcid, id, title, mainPic, itemLink, shopName } = goods
    const choice = { userid: user_id, goodsId, tbcid, id, title, mainPic, itemLink, shopName }
    return {
      launch: link.shortUrl,
      browser: link.shortUrl,
      web: link.kuaiZhanUrl,
      // The user is in the shop by then, and nothing here depends on it.
      leave: () => $shop('dataoke/savegoods', 'post', choice).catch(() => undefined),
    }
  },

  show: (goods, ratio) => ({
    title: goods.title,
    pictures: goods.imgs.split(','),
    video: goods.video,
    price: { now: goods.actualPrice, former: goods.originalPrice, ratio: goods.discounts },
    sales: `30天销量:${goods.monthSales}`,
    figures: [
      { label: '券后价', value: `${goods.actualPrice}元` },
      { label: '约返佣金', value: `${keepTwoNum(partOf(commissionOn(goods), ratio * 100))}元` },
      goods.couponTotalNum > 0 && {
        label: `优惠券(${goods.couponTotalNum - goods.couponReceiveNum}张)`,
        value: `${goods.couponPrice}元/张`,
        note: `${mouth(goods.couponStartTime)}-${mouth(goods.couponEndTime)} 有效`,
      },
    ].filter((figure) => !!figure),
    shop: {
      name: goods.shopName,
      facts: [
        `品牌：${goods.brandName || '无'}`,
        `店铺等级:${goods.couponConditions}`,
        `描述分:${goods.descScore}`,
        `物流分:${goods.shipScore}`,
        `服务分:${goods.serviceScore}`,
      ],
    },
    remarks: [{ icon: IconLook, text: `(${goods.desc})` }],
  }),

  footprint: (goods) => ({ ...goods, platform: 'tb', checked: true }),
  title: ({ dtitle }) => dtitle,
  code: ({ id }) => `/pages/tb/tb_detail?keyword=${id}&openid=${useSession().userInfo.value.openid}`,
  app: '淘宝',
  missing: '本机未检测到淘宝客户端，是否打开浏览器访问页面？',
  home: '/pages/tb/tb_index',
  shareText: '复制分享',
})
