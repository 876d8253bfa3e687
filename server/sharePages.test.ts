import { expect, it } from 'vitest'
import { htmlEncodeByRegExp } from '#contract/escaped'
import { Visibility } from '#contract/visibility'
import { transact } from './database'
import { createGroup } from './rules/groups'
import { articles } from './tables/posts'
import { videos } from './tables/videos'
import { createWorld } from './world'

function createAuthor() {
  const world = createWorld()
  const mei = world.person({ nickname: '<b>小美</b>' })
  const post = (is_all: number) =>
    world.db
      .insert(articles)
      .values({ user_id: mei.id, is_all, createtime: 0, describe: htmlEncodeByRegExp('<p>1 &lt; 2</p>') })
      .returning()
      .get().id
  const read = async (address: string) => (await world.app.request(address)).text()
  return { ...world, mei, post, read }
}

it('shows whose share code it is, by the link in the code and by a shared one', async () => {
  const { mei, read } = createAuthor()
  for (const address of [
    `/share.html?ucode=${mei.waste_id}&type=common`,
    `/scode.html?article_id=&uid=${mei.waste_id}`,
  ]) {
    const page = await read(address)
    expect(page).toContain('&lt;b&gt;小美&lt;/b&gt;')
    expect(page).not.toContain('<b>')
  }
  expect(await read(`/share.html?ucode=${mei.waste_id}`)).toContain(
    `href="/#/pages/user/viewuser?uid=${mei.waste_id}"`,
  )
  expect(await read('/share.html')).toContain('这个分享码已经失效')
})

it('shows the group that a code outside the app leads to', async () => {
  const { db, mei, read } = createAuthor()
  const given = { crowd_name: '<b>羽毛球</b>', crowd_logo: '' }
  const { session_code } = transact(db, (work) => createGroup(work, mei, given))
  const address = '/api/letter/qrcode?session_code='
  expect(await read(`${address}${session_code}&invite_no=1&scence=crowd`)).toContain('&lt;b&gt;羽毛球')
  expect(await read(`${address}x`)).toContain('这个群聊已经解散')
})

it('shows a shared post to strangers only if everybody may see it', async () => {
  const { mei, post, read } = createAuthor()
  const shared = (is_all: number, classify = 0) =>
    read(`/article.html?article_id=${post(is_all)}&uid=${mei.waste_id}&classify=${classify}`)
  expect(await shared(Visibility.everybody)).toContain('1 &lt; 2')
  expect(await read(`/article.html?article_id=9&uid=${mei.waste_id}&classify=0`)).toContain('已被删除')
  expect(await shared(Visibility.everybody, 6)).not.toContain('1 &lt; 2')
  for (const is_all of [Visibility.home, Visibility.strangers, Visibility.related, Visibility.author])
    expect(await shared(is_all)).not.toContain('1 &lt; 2')
})

it('shows a shared message from the map, but no video of the same number', async () => {
  const { as, mei, read } = createAuthor()
  await as(mei).call('map/addinfo', {
    title: '一起爬山',
    msg_cate_id: 5,
    label_ids: [],
    pic: [],
    describe: '<b>周六早上',
    purchase_id: 'a',
    longitude: 120.1489,
    latitude: 30.2525,
    address: '',
    city_code: '',
  })
  const link = `/article.html?article_id=1&uid=${mei.waste_id}`
  expect(await read(`${link}&type=4&classify=6`)).toContain('&lt;b&gt;周六早上')
  expect(await read(`${link}&classify=6`)).not.toContain('周六早上')
})

it('shows the cover and the title of a shared video once it is approved', async () => {
  const { db, mei, read } = createAuthor()
  const add = (approved: boolean) =>
    db
      .insert(videos)
      .values({
        user_id: mei.id,
        title: '<b>日落',
        video_url: 'a.mp4',
        video_image_url: 'video/sunset.jpg',
        approved,
        createtime: 0,
      })
      .returning()
      .get().id
  const shared = (id: number) => read(`/article.html?article_id=${id}&uid=${mei.waste_id}&classify=6`)
  const page = await shared(add(true))
  expect(page).toContain('&lt;b&gt;日落')
  expect(page).toContain('video/sunset.jpg')
  expect(page).toContain('href="/#/pages/publish/videolist?vid=1"')

  const waiting = await shared(add(false))
  expect(waiting).toContain('才能看到')
  expect(waiting).not.toContain('日落')
  expect(await shared(3)).toContain('已被删除')
})

it('counts the shares of a post', async () => {
  const { as, mei, post } = createAuthor()
  const share = (aid: number | '') =>
    as(mei).call('article/wechatshare', { aid, classify: 8, type: 0, landing_page: '/pages/square/square' })
  const id = post(Visibility.everybody)
  await share(id)
  expect(await share(id)).toMatchObject({ code: 1 })
  expect(await share('')).toMatchObject({ code: 1 })
  expect(await share(id + 1)).toMatchObject({ code: 0 })
  const { data } = await as(mei).call('ucenter/creation', { waste_id: mei.waste_id })
  expect(data![0]!.release.data[0]!.share_number).toBe(2)
})
