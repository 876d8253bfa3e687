import type { Article, Media } from '#contract/article'
import { htmlEncodeByRegExp } from '#contract/escaped'
import { Visibility } from '#contract/visibility'
import { expect, loseAnswer, openPage, test, toasts, type Phone } from './phones'
import type { Server } from './server'

const square = '/pages/square/square'
const postWith = (phone: Phone, text: string) => phone.getByRole('article').filter({ hasText: text })

const picture = { type: 'img', value: '/oss/pictures/morning-hills.jpg', seconds: '' } as const
const sound = (name: string) =>
  ({ type: 'audio', value: `/oss/sounds/${name}.m4a`, seconds: '00:00:09' }) as const

/** Publishes a post as the editor does, which makes a link of its topic. */
async function publish(
  server: Server,
  text: string,
  media: Pick<Media, 'type' | 'value' | 'seconds'> = picture,
  is_all: 1 | 4 = Visibility.everybody,
) {
  const { call } = await server.signIn('kaikai')
  const [, title] = /#(.+)#/.exec(text) ?? []
  const say_ids = title ? await call('article/sayids', { talks: [title] }) : ''
  const link = `<a href="/pages/publish/topic?id=${say_ids}&title=${encodeURIComponent(title ?? '')}">$&</a>`
  await call('article/createsay', {
    ...{ say_ids, describe: htmlEncodeByRegExp(`<p>${text.replace(/#.+#/, link)}</p>`), is_all, is_talk: 1 },
    ...{ is_share: 1, is_download: 1, is_copyright: 0, longitude: 0, latitude: 0 },
    ...{ city: '', citycode: '', address: '' },
    pic: [{ ...media, value: server.address + media.value, toppic: '', original: '' }],
  })
}

test('a new post stands first, is liked, and leads to its author and its topic', async ({
  server,
  openPhone,
}) => {
  await publish(server, '#爬山# 周六出发')
  const phone = await openPhone('B', 'azhou')
  await openPage(phone, square)
  const post = phone.getByRole('article').first()
  await expect(post).toContainText('#爬山# 周六出发')
  await expect(post).toContainText('刚刚推荐')

  const like = post.getByRole('button', { name: '喜欢' })
  await expect(like).toHaveText('1')
  await like.click()
  await expect(like).toHaveText('2')
  await post.getByRole('button', { name: '评论' }).click()
  const detail = phone.page().locator('[data-page="pages/square/detail"]')
  const likeThere = detail.getByRole('button', { name: '喜欢' })
  await likeThere.click()
  await expect(likeThere).toHaveText('1')
  await phone.page().goBack()
  await expect(like).toHaveText('1')

  await post.getByRole('button', { name: '关注', exact: true }).click()
  await expect(post.getByRole('button', { name: '已关注' })).toBeVisible()
  await phone.getByRole('button', { name: '关注', exact: true }).first().click()
  await post.getByRole('link', { name: '#爬山#' }).click()
  await expect(phone.getByRole('heading', { name: '#爬山#' })).toBeVisible()
  await expect(phone.getByRole('article')).toContainText(['0评论 | 1喜欢 | 0礼物'])
})

test('a like whose answer got lost counts once', async ({ server, openPhone }) => {
  await publish(server, '周六出发')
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
  const { userinfo } = await server.signIn('kaikai')
  const { call } = await server.signIn('azhou')
  await call('favorite/create', { classify: 1, target_id: userinfo.waste_id })
  await publish(server, '只告诉朋友', picture, Visibility.related)
  await publish(server, '告诉所有人')

  for (const account of ['azhou', '13912345678']) {
    const phone = await openPhone(account, account)
    await openPage(phone, square)
    await expect(postWith(phone, '告诉所有人')).toBeVisible()
    await expect(postWith(phone, '只告诉朋友')).toHaveCount(account === 'azhou' ? 1 : 0)
  }
})

test('a second sound returns the first to idle', async ({ server, openPhone }) => {
  await publish(server, '听海', sound('seaside'))
  await publish(server, '听雨', sound('rain'))
  const phone = await openPhone('A', 'linxiaoxi')
  await openPage(phone, square)
  const [sea, rain] = [postWith(phone, '听海'), postWith(phone, '听雨')]
  await sea.getByRole('button', { name: '播放声音' }).click()
  await expect(sea.getByRole('button', { name: '停止播放' })).toBeVisible()
  await rain.getByRole('button', { name: '播放声音' }).click()
  await expect(rain.getByRole('button', { name: '停止播放' })).toBeVisible()
  await expect(sea.getByRole('button', { name: '播放声音' })).toBeVisible()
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
