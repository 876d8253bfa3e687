import type { Article } from '#contract/posts'
import { Visibility } from '#contract/visibility'
import { expect, loseAnswer, openPage, press, test, toasts, type Phone } from './phones'
import { publish } from './posts'

const square = '/pages/square/square'
const postWith = (phone: Phone, text: string) => phone.getByRole('article').filter({ hasText: text })

test('a post is liked in the list and on its own page, and its author is followed', async ({
  server,
  openPhone,
}) => {
  const author = await server.signIn('kaikai')
  const article_id = await publish(author, '周六出发')
  const phone = await openPhone('B', 'azhou')
  await openPage(phone, square)
  const post = phone.getByRole('article').first()
  const like = post.getByRole('button', { name: '喜欢' })
  await expect(like).toHaveText('1')
  await like.click()
  await expect(like).toHaveText('2')
  await post.getByRole('button', { name: '评论' }).click()
  const detail = phone.page().locator('[data-page="pages/square/detail"]')
  const likeThere = detail.getByRole('button', { name: '喜欢' })
  await likeThere.click()
  await expect(likeThere).toHaveText('1')
  // From there the user has opened another post.
  await phone.page().localStorage.setItem('wenlo/B/app/square_article_id', '1')
  await phone.page().goBack()
  await expect(like).toHaveText('1')

  await post.getByRole('button', { name: /^关注 / }).click()
  await expect(post.getByRole('button', { name: '已关注' })).toBeVisible()
  await press(phone, '关注')
  await expect(phone.getByRole('button', { name: /^关注 / })).toHaveCount(0)
  await expect(post).toContainText('周六出发')

  await post.getByRole('button', { name: '评论' }).click()
  await expect(detail).toBeVisible()
  await author.call('article/delarticle', { article_id })
  await phone.page().goBack()
  await expect(postWith(phone, '周六出发')).toBeHidden()
})

test('a post that its author deletes on another page leaves the square', async ({ server, openPhone }) => {
  await publish(await server.signIn('azhou'), '周六出发')
  const phone = await openPhone('B', 'azhou')
  await openPage(phone, square)
  await expect(postWith(phone, '周六出发')).toBeVisible()
  await openPage(phone, '/pages/user/user')
  await phone.getByRole('button', { name: '删除作品' }).first().click()
  await press(phone, '确定')
  await expect(toasts(phone)).toContainText(['删除成功'])
  await phone.page().goBack()
  await expect(phone.getByRole('article').first()).toBeVisible()
  await expect(postWith(phone, '周六出发')).toBeHidden()
})

test('a like whose answer got lost counts once', async ({ server, openPhone }) => {
  await publish(await server.signIn('kaikai'), '周六出发')
  const phone = await openPhone('B', 'azhou')
  await openPage(phone, square)
  const like = phone.getByRole('article').first().getByRole('button', { name: '喜欢' })
  await loseAnswer(phone, 'favorite/create')
  for (const told of ['网络连接失败', '已经点过赞了']) {
    await like.click()
    await expect(toasts(phone)).toContainText([told])
  }
  await expect(like).toHaveText('2')
  await like.click()
  await expect(like).toHaveText('1')
})

test('a post for friends reaches who follows its author, and nobody else', async ({ server, openPhone }) => {
  const author = await server.signIn('kaikai')
  const { call } = await server.signIn('azhou')
  await call('favorite/create', { classify: 1, target_id: author.userinfo.waste_id })
  await publish(author, '只告诉朋友', { is_all: Visibility.related })
  await publish(author, '告诉所有人')

  for (const account of ['azhou', '13912345678']) {
    const phone = await openPhone(account, account)
    await openPage(phone, square)
    await expect(postWith(phone, '告诉所有人')).toBeVisible()
    await expect(postWith(phone, '只告诉朋友')).toHaveCount(account === 'azhou' ? 1 : 0)
  }
})

test('one sound plays at a time, while its page is seen', async ({ server, openPhone }) => {
  const author = await server.signIn('kaikai')
  await publish(author, '听海', { sound: `${server.address}/oss/sounds/seaside.m4a` })
  await publish(author, '听雨', { sound: `${server.address}/oss/sounds/rain.m4a` })
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, square)
  const [sea, rain] = [postWith(phone, '听海'), postWith(phone, '听雨')]
  await sea.getByRole('button', { name: '播放声音' }).click()
  await expect(sea.getByRole('button', { name: '停止播放' })).toBeVisible()
  await rain.getByRole('button', { name: '播放声音' }).click()
  await expect(rain.getByRole('button', { name: '停止播放' })).toBeVisible()
  await expect(sea.getByRole('button', { name: '播放声音' })).toBeVisible()

  await openPage(phone, '/pages/set/rule?code=policy')
  await phone.page().goBack()
  await expect(rain.getByRole('button', { name: '播放声音' })).toBeVisible()
})

test('lost pages come after all, and five hundred posts stay light', async ({ server, openPhone }) => {
  const phone = await openPhone('A', 'linxiaoxi')
  const { call } = await server.signIn('linxiaoxi')
  const { data: sample } = await call('article/square', { pagesize: 60 })
  const lost = new Set([3])
  const refused = new Set([5])
  await phone.page().route('**/api/article/square*', async (route) => {
    const page = Number(new URL(route.request().url()).searchParams.get('page'))
    if (lost.delete(page)) return route.abort('internetdisconnected')
    if (refused.delete(page)) return route.fulfill({ json: { code: 0, msg: '稍后再试', data: null } })
    const data = Array.from({ length: 20 }, (_, place): Article => {
      const id = (page - 1) * 20 + place + 1
      return { ...sample[id % sample.length]!, id, city: `第${id}条` }
    })
    return route.fulfill({ json: { code: 1, msg: '', data: { data, total: Math.min(page * 20 + 1, 500) } } })
  })

  await openPage(phone, square)
  const area = phone.locator('.window-content')
  const scrollOn = async (text: string) => {
    await area.evaluate((area) => area.scrollTo(0, area.scrollHeight))
    return phone.getByText(text).count()
  }
  // Asked for again by itself without a network, and by the user after a refusal.
  await expect.poll(() => scrollOn('第80条')).toBe(1)
  await phone.getByText('加载失败，点击重试').click()
  await expect.poll(() => scrollOn('第500条'), { timeout: 60_000, intervals: [50] }).toBe(1)
  expect(await phone.getByRole('article').count()).toBeLessThan(50)

  await area.evaluate((area) => area.scrollTo(0, 0))
  await expect(phone.getByRole('article').first()).toContainText('第1条')
})
