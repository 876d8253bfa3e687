// What the shops put forward by themselves.

/** What people search for. */
export const hotWords = [
  ...['连衣裙', '口红', '耳机', '跑鞋', '车厘子', '行李箱', '帐篷', '蓝牙音箱'],
  ...['茶壶', '月饼', '吉他', '拼图', '盆栽', '牛排', '智能手表'],
]

/** Banners, each with the numbers of the categories whose goods it leads to. */
export const banners = [
  { title: '鲜果上新', picture: 'goods/banner-fruit.webp', background: '#f9b44e', categories: [6] },
  { title: '数码焕新', picture: 'goods/banner-digital.webp', background: '#5b7cfa', categories: [8, 9] },
  { title: '衣橱换季', picture: 'goods/banner-fashion.webp', background: '#f58ba8', categories: [1, 2, 3] },
  { title: '把家变美', picture: 'goods/banner-home.webp', background: '#58b892', categories: [10] },
  { title: '周末出发', picture: 'goods/banner-outdoor.webp', background: '#4aa8d8', categories: [11] },
]
