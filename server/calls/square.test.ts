import { expect, it } from 'vitest'
import { Mark } from '#contract/marks'
import { Visibility } from '#contract/visibility'
import { article_topics, articles, topics } from '../tables/posts'
import { follows } from '../tables/follows'
import type { User } from '../tables/users'
import { createWorld } from '../world'

const { everybody, home, strangers, related, categories, elsewhere, author } = Visibility

function createSquare() {
  const world = createWorld()
  const { db } = world
  const [mei, lin, chen] = ['小美', '小林', '小陈'].map((nickname) => world.person({ nickname }))
  db.insert(topics)
    .values([{ title: '爬山' }, { title: '看海' }])
    .run()
  function post(user: User, given: Partial<typeof articles.$inferInsert> = {}, topic_id?: number) {
    const { id } = db
      .insert(articles)
      .values({ user_id: user.id, createtime: 0, ...given })
      .returning()
      .get()
    if (topic_id) db.insert(article_topics).values({ article_id: id, topic_id }).run()
    return id
  }
  const follow = (user: User, other: User) =>
    db.insert(follows).values({ user_id: user.id, followed_id: other.id, created_at: 0 }).run()
  /** The posts that a user finds in a list of the square. */
  async function square(user: User, asked: Record<string, unknown> = {}) {
    const { data } = await world.as(user).call('article/square', { pagesize: 100, ...asked })
    return data!.data.map(({ id }) => id)
  }
  return { ...world, mei: mei!, lin: lin!, chen: chen!, post, follow, square }
}

it('shows each of three people the posts that are meant for them', async () => {
  const { mei, lin, chen, post, follow, square } = createSquare()
  follow(lin, mei)
  const id = Object.fromEntries(
    Object.entries({ everybody, home, strangers, related, categories, elsewhere, author }).map(
      ([name, is_all]) => [name, post(mei, { is_all, city: '杭州市' }, 1)],
    ),
  )
  const cases: [User, Record<string, unknown>, string[]][] = [
    [lin, {}, ['elsewhere', 'related', 'everybody']],
    [lin, { type: 1 }, ['categories', 'related', 'everybody']],
    [lin, { type: 2, cityname: '杭州市' }, ['categories', 'related', 'everybody']],
    [lin, { main_type: 1 }, ['elsewhere', 'related', 'everybody']],
    [chen, {}, ['elsewhere', 'strangers', 'everybody']],
    [chen, { main_type: 1 }, []],
    [mei, {}, ['elsewhere', 'strangers', 'everybody']],
  ]
  for (const [user, asked, names] of cases)
    expect([user.nickname, asked, await square(user, asked)]).toEqual([
      user.nickname,
      asked,
      names.map((name) => id[name]),
    ])
})

it('finds posts by topic and by city, each once', async () => {
  const { as, db, mei, lin, post, square } = createSquare()
  const both = post(mei, { city: '杭州市' }, 1)
  db.insert(article_topics).values({ article_id: both, topic_id: 2 }).run()
  const sea = post(mei, { city: '三亚市' }, 2)
  const plain = post(mei)

  expect(await square(lin)).toEqual([plain, sea, both])
  expect(await square(lin, { type: 1 })).toEqual([sea, both])
  expect(await square(lin, { type: 2, cityname: '三亚市' })).toEqual([sea])
  const { data } = await as(lin).call('article/topiclist', { id: 1 })
  expect(data).toMatchObject({
    total: 1,
    data: [{ id: both, cates: [{ title: '爬山' }, { title: '看海' }] }],
  })
})

it('goes on page by page while more follows, also when something was published meanwhile', async () => {
  const { as, mei, lin, post } = createSquare()
  const ids = Array.from({ length: 7 }, () => post(mei)).toReversed()
  const page = async (page: number) => (await as(lin).call('article/square', { page, pagesize: 5 })).data!

  const first = await page(1)
  expect(first).toMatchObject({ total: 6, per_page: 5, current_page: 1 })
  post(mei)
  const second = await page(2)
  expect(second).toMatchObject({ total: 8, current_page: 2 })
  expect([...new Set([...first.data, ...second.data].map(({ id }) => id))]).toEqual(ids)
})

it('offers the topics first that a user follows, then those that are looked at most', async () => {
  const { as, lin } = createSquare()
  const titles = async () =>
    (await as(lin).call('article/gettopic', { pagesize: 6 })).data!.data.map(({ title }) => title)
  await as(lin).call('article/topiclist', { id: 1 })
  expect(await titles()).toEqual(['爬山', '看海'])
  const followed = { cates: [{ id: 2, title: '看海' }], landing_page: 'pages/square/square' }
  expect(await as(lin).call('article/carecates', followed)).toMatchObject({ code: 1 })
  expect(await as(lin).call('article/carecates', followed)).toMatchObject({ code: 1 })
  expect(await titles()).toEqual(['看海', '爬山'])
})

it('lets nobody lift a topic above all others by opening it over and over', async () => {
  const { as, lin } = createSquare()
  const phone = as(lin)
  for (let view = 0; view < 40; view++) await phone.call('article/topiclist', { id: 2 })
  const { data } = await phone.call('article/catelist', { title: '看海' })
  expect(data!.data).toMatchObject([{ click_number: 30 }])
})

it('finds no post by its id that is not meant for the user', async () => {
  const { as, mei, lin, chen, post, follow } = createSquare()
  follow(lin, mei)
  const like = { classify: Mark.likePost, article_id: post(mei, { is_all: related }) }
  expect(await as(chen).call('favorite/create', like)).toMatchObject({ code: 0 })
  expect(await as(lin).call('favorite/create', like)).toMatchObject({ code: 1 })
})
