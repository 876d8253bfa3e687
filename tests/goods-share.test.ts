import { chooseFiles, expect, holdBack, openPage, press, setDevice, test, toasts, type Phone } from './phones'

const RACKET = '/pages/product/product?goods_sign=badminton-racket-1'
/** Another racket, at Taobao and JD. */
const NUMBER = 504906955

async function shareTo(phone: Phone, target: '微信' | '朋友圈', goods: string) {
  await openPage(phone, goods)
  await phone.getByRole('button', { name: /分享|推广赚钱/ }).click()
  await press(phone, target)
}

/** Saves the poster that is open, and tells where. */
async function savePoster(phone: Phone) {
  const download = phone.page().waitForEvent('download')
  await press(phone, '保存相册')
  return (await download).path()
}

/** Scans a picture as if the camera saw it. */
async function scan(phone: Phone, picture: string) {
  await phone
    .page()
    .evaluate(() => (navigator.mediaDevices.getUserMedia = () => Promise.reject(new Error('No camera'))))
  await openPage(phone, '/pages/user/qrcode')
  await press(phone, '扫一扫', '确定', '使用时允许')
  await chooseFiles(phone.getByText('选一张二维码图片代替镜头'), picture)
}

test('a friend finds the goods by its poster, and an order there is the friend’s', async ({
  openPhone,
  server,
}) => {
  const sharer = await openPhone('A', 'linxiaoxi')
  await shareTo(sharer, '朋友圈', RACKET)
  const poster = await savePoster(sharer)
  await expect(toasts(sharer)).toContainText(['分享图绘制中', '绘制完成', '保存到相册了'])

  const friend = await openPhone('B', 'azhou')
  await scan(friend, poster)
  await expect(friend.getByRole('heading', { name: '野点羽毛球拍', level: 2 })).toBeVisible()
  const ordersOf = async (account: string) =>
    (await (await server.signIn(account)).shop('account/orderrecord', {})).pdd_order.length
  const before = [await ordersOf('linxiaoxi'), await ordersOf('azhou')] as const
  await press(friend, '领券购买')
  const shop = friend.locator('iframe').contentFrame()
  await shop.getByRole('button', { name: '下单' }).click()
  await expect(shop.getByText('下单成功')).toBeVisible()
  expect([await ordersOf('linxiaoxi'), await ordersOf('azhou')]).toEqual([before[0], before[1] + 1])
})

test('the goods of every shop become posters, and cards with the link of the user', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  for (const goods of [
    `/pages/tb/tb_detail?id=${NUMBER}`,
    `/pages/jtt/jt_detail?skuIds=${NUMBER}`,
    `/pages/jtt/jt_search_detail?skuIds=${NUMBER}`,
  ]) {
    await shareTo(phone, '朋友圈', goods)
    await press(phone, '分享朋友圈')
    await expect(phone.getByRole('heading', { name: '分享到朋友圈' })).toBeVisible()
    await press(phone, '取消')
    await shareTo(phone, '微信', goods)
    await expect(phone.getByText(/一起来省钱！\s野点羽毛球拍.*\shttp.*\/shop\/go\//)).toBeVisible()
    await press(phone, '发送')
  }
})

test('offers nothing to share before the link has come', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const letThrough = await holdBack(phone, 'vendor/generate')
  await openPage(phone, RACKET)
  await press(phone, '分享好友')
  await expect(phone.getByText('分享到')).toBeVisible()
  await expect(phone.getByRole('button', { name: '微信' })).toBeHidden()
  letThrough()
  await expect(phone.getByRole('button', { name: '微信' })).toBeVisible()
})

test('a poster whose picture fails can be drawn again', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, RACKET)
  await press(phone, '分享好友')
  await expect(phone.getByRole('button', { name: '朋友圈' })).toBeVisible()
  await phone.page().route(/\.(webp|jpg|png)/, (route) => route.abort('internetdisconnected'))
  await press(phone, '朋友圈')
  await expect(toasts(phone)).toContainText(['绘制失败'])
  await expect(phone.getByRole('button', { name: '保存相册' })).toBeDisabled()
  await phone.page().unrouteAll()
  await press(phone, '加载失败，点击重试')
  await expect(phone.getByRole('img', { name: '分享图' })).toBeVisible()
  await setDevice(phone, { wechat: '' })
  await press(phone, '分享朋友圈')
  await expect(toasts(phone)).toContainText(['绘制失败:请先安装并登录微信'])
})

test('footprints of all shops are summed, removed and cleared', async ({ openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const goods = [RACKET, `/pages/tb/tb_detail?id=${NUMBER}`, `/pages/jtt/jt_search_detail?skuIds=${NUMBER}`]
  for (const page of goods) {
    await openPage(phone, page)
    await expect(phone.getByRole('heading', { name: '野点羽毛球拍', level: 2 })).toBeVisible()
  }
  await openPage(phone, '/pages/cart/cart')
  const rows = phone.getByRole('listitem')
  const sum = phone.locator('footer')
  // Of JD, Taobao and Pinduoduo.
  await expect(rows).toContainText(['¥104.00¥149.00', '¥99.00¥209.00', '¥99.00¥129.00'])
  await expect(sum).toContainText('清空¥302.00可优惠¥185.00元')

  await rows.nth(1).getByRole('checkbox').click()
  await expect(sum).toContainText('¥203.00可优惠¥75.00元')
  await expect(phone.getByRole('button', { name: '清空' })).toBeHidden()
  await rows.first().getByRole('button', { name: '删除' }).click()
  await expect(sum).toContainText('¥99.00')

  // The list was stored with its ticks, and whatever is looked at again comes first.
  await rows.last().getByRole('button').first().click()
  await expect(phone.getByText('领券可省20元')).toBeVisible()
  await phone.page().goBack()
  await expect(rows).toContainText(['¥129.00', '¥209.00'])
  await expect(rows.last().getByRole('checkbox')).not.toBeChecked()

  await phone.getByRole('checkbox', { name: '全选' }).click()
  await press(phone, '清空', '取消')
  await expect(rows).toHaveCount(2)
  await press(phone, '清空', '确定')
  await expect(phone.getByText('空空如也')).toBeVisible()
  await press(phone, '随便逛逛>')
  await expect(phone.getByText('拼多多', { exact: true })).toBeVisible()
})
