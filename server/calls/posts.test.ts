import { expect, it } from 'vitest'
import type { postCalls, Media } from '#contract/posts'
import type { Sent } from '#contract/call'
import { htmlDecodeByRegExp, htmlEncodeByRegExp } from '#contract/escaped'
import type { User } from '../tables/users'
import { createWorld } from '../world'

type Post = Sent<(typeof postCalls)['article/createsay']>

const plain: Post = {
  say_ids: '',
  describe: htmlEncodeByRegExp('<p>周六出发</p>'),
  pic: [],
  is_all: '1',
  is_talk: '1',
  is_share: '0',
  is_download: '0',
  is_copyright: '1',
  city: '',
  citycode: '',
  address: '',
  longitude: 0,
  latitude: 0,
}

function createWriters() {
  const world = createWorld()
  const mei = world.person()
  const phone = world.as(mei)
  const publish = (post: Partial<Post>) => phone.call('article/createsay', { ...plain, ...post })
  const works = async (user: User = mei) => {
    const { data } = await world.as(user).call('ucenter/viewother', { waste_id: mei.waste_id })
    return data!.works[0]!.release.data
  }
  return { ...world, mei, phone, publish, works }
}

it('publishes a post with its topics and media, once, and with a like', async () => {
  const { publish, phone, person, works } = createWriters()
  const { data: say_ids } = await phone.call('article/sayids', { talks: ['爬山', '露营'] })
  const file = 'http://localhost/oss/picture/a.jpg'
  const pic = [{ type: 'img', value: file, toppic: '', original: '' }] satisfies Post['pic']
  const post = { purchase_id: '1', say_ids: say_ids!, pic, longitude: '114.305393', latitude: '30.593099' }
  for (const _ of [1, 2]) expect(await publish(post)).toMatchObject({ code: 1, msg: '发布成功' })

  const shown = await works(person())
  expect(shown).toMatchObject([{ say_ids, like_number: 1, cates: [{ title: '爬山' }, { title: '露营' }] }])
  expect((JSON.parse(shown[0]!.pic) as Media[])[0]!.value).toBe(file)
})

it.each([
  ['<p>3 &lt; 5 &amp; &lt;b&gt;</p>', '<p>3 &lt; 5 &amp; &lt;b&gt;</p>'],
  ['<p onclick="x()">海<img src=x onerror=x()><script>x()</script></p>', '<p>海</p>'],
  [
    '<p><a id="talk1" href="https://b.cn">https://<b>a</b>.cn</a></p>',
    '<p><a id="talk1" href="https://a.cn">https://<b>a</b>.cn</a></p>',
  ],
  ['<p><a href="javascript:x()">点我</a><svg><a href="javascript:x()">！</a></svg>', '<p><a>点我</a></p>'],
  [
    '<a id="talk3" href="/pages/publish/topic?id=3&amp;title=%E6%B5%B7" style="color:#25d1d0;width:auto;display:inline-block;">#海#</a>',
    '<a id="talk3" href="/pages/publish/topic?id=3&amp;title=%E6%B5%B7" style="color:#25d1d0;width:auto;display:inline-block;">#海#</a>',
  ],
  ['<span id="app" style="position:fixed;color:red">"</span>', '<span style="color:red;">&quot;</span>'],
])('stores of %s only what is allowed', async (html, stored) => {
  const { publish, works } = createWriters()
  await publish({ describe: htmlEncodeByRegExp(html) })
  expect(htmlDecodeByRegExp((await works())[0]!.describe)).toBe(stored)
})

it('refuses what would keep the phones of all readers busy', async () => {
  const { publish } = createWriters()
  const rows = (count: number) => '<p>山<br></p>'.repeat(count)
  for (const [html, code] of [
    [rows(1000), 1],
    // A browser makes a million elements of it.
    [`<p>${'<s>'.repeat(1000)}${'<div><br></div>'.repeat(1000)}山`, 0],
    [`山${'<br>'.repeat(7000)}`, 0],
    // These vanish, but the server would look through all that are open for each further tag.
    ['<x>'.repeat(101), 0],
    ['山</x>'.repeat(20_000), 0],
  ] as const)
    expect(await publish({ describe: htmlEncodeByRegExp(html) })).toMatchObject({ code })
  const everywhere = Array.from({ length: 101 }, (_, topic) => topic + 1).join(',')
  expect(await publish({ say_ids: everywhere })).toMatchObject({ code: 0 })
})

it('refuses posts without content, too long ones, foreign files and floods', async () => {
  const { publish } = createWriters()
  const foreign = { type: 'img', value: 'https://a.cn/b.jpg', toppic: '', original: '' } as const
  const refused: [Partial<Post>, string][] = [
    [{ describe: htmlEncodeByRegExp('<p><br></p><p> &nbsp;</p>') }, '请输入内容!'],
    [{ describe: htmlEncodeByRegExp(`<p>${'山'.repeat(2001)}</p>`) }, '内容太长，最多2000个字'],
    [{ pic: [foreign] }, '只能发送从相册或表情中选择的文件'],
  ]
  for (const [post, msg] of refused) expect(await publish(post)).toMatchObject({ code: 0, msg })
  for (let post = 0; post < 10; post++) expect(await publish({})).toMatchObject({ code: 1 })
  expect(await publish({})).toMatchObject({ code: 0, msg: '操作太频繁，请60秒后再试' })
  for (let post = 0; post < 6; post++) await publish({ describe: '' })
  expect(await publish({ describe: '' })).toMatchObject({ code: 0, msg: '操作太频繁，请5秒后再试' })
})

it('offers topics by their beginning, and to each user their own', async () => {
  const { as, person, phone, publish } = createWriters()
  const lin = as(person())
  await lin.call('article/createcate', { title: '爬山' })
  await lin.call('article/createcate', { title: '看海' })
  expect(await phone.call('article/createcate', { title: '爬山' })).toMatchObject({ code: 0 })
  expect(await phone.call('article/createcate', { title: '山#海' })).toMatchObject({ code: 0 })

  const titles = async (wanted: { title?: string; code?: 'self' }) =>
    (await phone.call('article/catelist', wanted)).data!.data.map(({ title }) => title)
  expect(await titles({ title: '爬' })).toEqual(['爬山'])
  expect(await titles({})).toEqual(['看海', '爬山'])
  expect(await titles({ code: 'self' })).toEqual([])
  const { data: say_ids } = await phone.call('article/sayids', { talks: ['爬山'] })
  await publish({ say_ids: say_ids! })
  expect(await titles({ code: 'self' })).toEqual(['爬山'])
})
