/*
 * Builds plain records once, when the module is first imported, and asks no server for them.
 * Pictures of goods and landscapes are given by bare name and turned into addresses by two small
 * builders; avatars and share icons spell out their own paths. The lists don't refer to one
 * another: goods carry no category, and orders no address. Importers share the same objects, so a
 * page that changes one changes it for the others too.
 */
import { mediaUrl } from '@/common/mediaUrl'
import type { WechatScene } from '@/kit/share'
import { images } from '@/settings'

// Sample data. The demonstration pages of the shop show it in the place of real addresses, orders and goods.

const goodsPicture = (name: string) => mediaUrl(`goods/${name}.webp`)
/**
 * Takes a name without folder or ending: 'dunes' asks `mediaUrl` for pictures/dunes.jpg. Goods
 * pictures lie in another folder and end in webp, so the two builders can't replace each other.
 */
const photo = (name: string) => mediaUrl(`pictures/${name}.jpg`)

/** Where something is sent to. */
export interface Address {
  name: string
  mobile: string
  /** The place as the map names it. */
  addressName: string
  /** The place or its region. */
  address: string
  /** Building and door. */
  area: string
  /**
   * Set for exactly one address in the list below, though the type doesn't enforce that.
   */
  default: boolean
}

export const addressList: Address[] = [
  {
    name: '示例用户 小周',
    mobile: '13800000001',
    addressName: '滨江公园',
    address: '浙江省杭州市滨江区',
    area: '3号楼 1单元 502',
    default: true,
  },
  {
    name: '示例用户 小陈',
    mobile: '13800000002',
    addressName: '大学城图书馆',
    address: '湖北省武汉市洪山区',
    area: '西门 快递驿站',
    default: false,
  },
]

/**
 * Goods of a single shop, without price or number, so no sum can be worked out from them.
 */
export const cart = {
  shop: '示例服饰店',
  goods: [
    { image: goodsPicture('chiffon-blouse'), title: '春季新款雪纺衬衫 宽松百搭上衣' },
    { image: goodsPicture('cotton-tshirt'), title: '纯棉圆领短袖T恤 情侣款' },
  ],
}

export const couponList = [
  { title: '新用户专享优惠券', price: 5 },
  { title: '春装上新优惠券', price: 10 },
  { title: '满减优惠券', price: 15 },
]

/** 1: to be paid, 2: to be sent, 9: closed. */
export type OrderState = 1 | 2 | 9

export interface Order {
  id: number
  /**
   * Year first and padded with zeros, so that comparing two texts also compares the times.
   */
  time: string
  state: OrderState
  /**
   * `number` counts the pieces of a row. No total is stored with the order.
   */
  goodsList: { image: string; title: string; attr: string; number: number; price: number }[]
}

/**
 * One order for each state, the newest first. Without the annotation `state` would be inferred as
 * a plain number, and a value outside `OrderState` would go unnoticed here.
 */
export const orderList: Order[] = [
  {
    id: 1,
    time: '2026-12-28 11:37',
    state: 1,
    goodsList: [
      {
        image: goodsPicture('hiking-boots'),
        title: '防滑耐磨徒步登山鞋',
        attr: '棕色 42码',
        number: 1,
        price: 143.7,
      },
    ],
  },
  {
    id: 2,
    time: '2026-12-26 20:15',
    state: 2,
    goodsList: [
      { image: goodsPicture('strawberries'), title: '丹东草莓', attr: '2斤装', number: 2, price: 39.9 },
      { image: goodsPicture('blueberries'), title: '新鲜蓝莓', attr: '4盒装', number: 1, price: 35.9 },
      { image: goodsPicture('cherries'), title: '车厘子', attr: '1斤装', number: 1, price: 28 },
    ],
  },
  {
    id: 3,
    time: '2026-12-20 09:02',
    state: 9,
    goodsList: [
      { image: goodsPicture('desk-calendar'), title: '2027年台历', attr: '大号', number: 2, price: 9.9 },
    ],
  },
]

/** Slides, and what lies behind each. */
export const carouselList = [
  { src: goodsPicture('banner-fashion'), background: '#cb5753' },
  { src: goodsPicture('banner-digital'), background: '#4a7fb5' },
  { src: goodsPicture('banner-outdoor'), background: '#5c9a64' },
]

/** The banners above the goods of three categories. */
export const floors = ['banner-fruit', 'banner-home', 'banner-fashion'].map(goodsPicture)

/**
 * `imgList` and `guessList` both hold their address as `src`. `episodeList` counts to 12 like the
 * subtitle and isn't tied to the four pictures of `imgList`.
 */
export const detailData = {
  title: '四季山海 · 风光影集',
  title2: '12张高清风景 · 春夏秋冬',
  imgList: ['lilac-hills', 'blue-sea', 'autumn-lake', 'snow-peaks'].map((name) => ({ src: photo(name) })),
  episodeList: [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12],
  favorite: true,
  guessList: [
    { src: photo('northern-lights'), title: '极光之夜', title2: '北纬67度的星空' },
    { src: photo('dunes'), title: '沙丘日落', title2: '风的形状' },
    { src: photo('sunset-sail'), title: '黄昏帆影', title2: '海上的最后一缕光' },
    { src: photo('morning-hills'), title: '晨雾山岗', title2: '早起的人才看得到' },
  ],
  evaList: [
    {
      src: mediaUrl('avatar/3.jpg'),
      nickname: '示例用户 阿木',
      time: '2026-12-24 21:08',
      zan: 54,
      content: '第三张秋天的湖太美了，已经拿来当壁纸。',
    },
    {
      src: mediaUrl('avatar/8.jpg'),
      nickname: '示例用户 小满',
      time: '2026-12-22 08:30',
      zan: 17,
      content: '想知道雪山那张是在哪里拍的，明年冬天也想去看看。',
    },
  ],
}

/** Those without a scene are not open yet. */
export const shareList: { text: string; icon: string; scene?: WechatScene }[] = [
  { text: '微信', icon: `${images}/static/share_wechat.png`, scene: 'WXSceneSession' },
  { text: '朋友圈', icon: `${images}/static/share_moment.png`, scene: 'WXSceneTimeline' },
  { text: 'QQ空间', icon: `${images}/static/share_qqzone.png` },
  { text: 'QQ', icon: `${images}/static/share_qq.png` },
]

/** A category has the `id` of the one above it as its `pid`. */
export const cateList = [
  { id: 1, pid: 0, name: '服饰鞋包' },
  { id: 2, pid: 0, name: '美食水果' },
  { id: 3, pid: 0, name: '运动玩具' },
  { id: 11, pid: 1, name: '女装' },
  { id: 12, pid: 1, name: '鞋靴' },
  { id: 21, pid: 2, name: '水果' },
  { id: 22, pid: 2, name: '零食' },
  { id: 31, pid: 3, name: '球类' },
  { id: 32, pid: 3, name: '玩具' },
]

/**
 * The mapping at the end reads each row by position: picture name, title, price, sales. `as const`
 * keeps the rows as tuples; without it each item would be a string or a number, and `goodsPicture`
 * would not accept it. The first row becomes a record with the picture goods/summer-dress.webp,
 * the price 89 and the sales 321.
 */
export const goodsList = (
  [
    ['summer-dress', '碎花连衣裙', 89, 321],
    ['running-shoes', '轻便跑鞋', 159, 1204],
    ['strawberries', '奶油草莓', 39.9, 5630],
    ['teddy-bear', '毛绒泰迪熊', 45, 876],
    ['basketball', '耐磨篮球', 79, 432],
    ['cookies', '黄油曲奇', 19.9, 3411],
    ['straw-hat', '遮阳草帽', 25, 268],
    ['handbag', '手提包', 129, 745],
    ['mangoes', '台农芒果', 29.9, 4120],
    ['toy-train', '轨道小火车', 59, 613],
    ['knitted-scarf', '针织围巾', 69, 982],
    ['badminton-racket', '羽毛球拍', 99, 1530],
    ['jeans', '直筒牛仔裤', 109, 2087],
    ['leather-boots', '真皮长靴', 239, 154],
    ['watermelon', '麒麟西瓜', 35, 1999],
    ['popcorn', '焦糖爆米花', 12.9, 2760],
    ['football', '训练足球', 65, 388],
    ['jigsaw', '益智拼图', 32, 1102],
    ['winter-coat', '羊毛呢大衣', 399, 867],
    ['flip-flops', '人字拖', 15.9, 3350],
    ['kiwis', '绿心猕猴桃', 26.8, 1488],
    ['chocolate', '黑巧克力', 49, 920],
    ['skateboard', '四轮滑板', 149, 207],
    ['kite', '微风风筝', 22, 540],
  ] as const
).map(([picture, title, price, sales]) => ({ image: goodsPicture(picture), title, price, sales }))
