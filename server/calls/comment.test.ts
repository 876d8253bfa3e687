import { expect, it, test } from 'vitest'
import { Commented } from '#contract/comment'
import { fromJson } from '#contract/jsonText'
import { textToNodes } from '#contract/textNodes'
import { Visibility } from '#contract/visibility'
import { settings } from '../settings'
import { articles } from '../tables/posts'
import { blocks } from '../tables/blocks'
import { comments } from '../tables/comments'
import { follows } from '../tables/follows'
import type { User } from '../tables/users'
import { createWorld } from '../world'

const typed = (text: string) => textToNodes(text, `http://localhost/assets/play/emojis/${settings.emojiSet}`)

/** A post of 小美's, and two others. */
function square(post: Partial<typeof articles.$inferInsert> = {}) {
  const world = createWorld()
  const [mei, bo, chen] = ['小美', '阿波', '小陈'].map((nickname) => world.person({ nickname }))
  const { id } = world.db
    .insert(articles)
    .values({ user_id: mei!.id, createtime: 1, ...post })
    .returning()
    .get()
  const say = (user: User, text: string, more: object = {}) =>
    world.as(user).call('comment/add', { article_id: id, describe: typed(text), ...more })
  const read = async (user: User) => {
    const answer = await world.as(user).call('comment/clist', { article_id: id })
    if (answer.code !== 1) throw new Error(answer.msg)
    return answer
  }
  return { world, mei: mei!, bo: bo!, chen: chen!, id, say, read }
}

it('keeps a text as it was typed, with its emoji where the reading phone finds them', async () => {
  const { mei, bo, say, read } = square()
  const text = '3 < 5 & <b> [微笑] [没有这个]'
  await say(bo, text)
  const { data, all, article } = await read(mei)
  expect(all).toBe(1)
  expect(article).toMatchObject({ waste_id: mei.waste_id, talks: 1 })
  expect(data[0]).toMatchObject({ waste_id: bo.waste_id, state: 1, images: '', like: '[]', childs: [] })
  expect(fromJson(data[0]!.describe)).toEqual(typed(text))
})

it('takes no picture from elsewhere, and no comment without content', async () => {
  const { bo, say, read } = square()
  const spy = { name: 'img' as const, attrs: { src: 'https://spy.example/pixel.png' } }
  const refusals = [
    await say(bo, ''),
    await say(bo, '', { describe: [{ name: 'div', children: [spy] }] }),
    await say(bo, 'hi', { images: spy.attrs.src }),
    await say(bo, '', { describe: typed('长'.repeat(181)) }),
  ]
  expect(refusals.map(({ code }) => code)).toEqual([0, 0, 0, 0])
  await say(bo, ' ')
  expect((await read(bo)).all).toBe(1)
})

it('lists the own comments, the newest first', async () => {
  const { world, bo, id, say } = square()
  await say(bo, '现在')
  const earlier = { use_type: Commented.post, user_id: bo.id, target_id: id, describe: '以前' }
  world.db
    .insert(comments)
    .values({ ...earlier, createtime: 1 })
    .run()
  const { data } = await world.as(bo).call('notice/mycomment', {})
  expect(data!.data.map(({ createtime }) => createtime > 1)).toEqual([true, false])
})

it('stores a comment once whose answer got lost', async () => {
  const { bo, say, read } = square()
  const first = await say(bo, '好看', { purchase_id: 'a' })
  expect(await say(bo, '好看', { purchase_id: 'a' })).toEqual({ ...first, repeat: true })
  await say(bo, '好看', { purchase_id: 'b' })
  expect((await read(bo)).all).toBe(2)
})

// 阿波 follows 小美, who follows 小陈.
test.each([
  { is_talk: 1, admitted: ['小美', '阿波', '小陈'] },
  { is_talk: 2, admitted: ['小美', '阿波'] },
  { is_talk: 3, admitted: ['小美', '小陈'] },
  { is_talk: 0, admitted: [] },
])('with is_talk $is_talk, $admitted may comment', async ({ is_talk, admitted }) => {
  const { world, mei, bo, chen, say } = square({ is_talk })
  world.db
    .insert(follows)
    .values([
      { user_id: bo.id, followed_id: mei.id, created_at: 1 },
      { user_id: mei.id, followed_id: chen.id, created_at: 1 },
    ])
    .run()
  const able = []
  for (const person of [mei, bo, chen]) if ((await say(person, '好')).code === 1) able.push(person.nickname)
  expect(able).toEqual(admitted)
})

it('hides a thread together with its post', async () => {
  const { world, mei, bo, id, say } = square({ is_all: Visibility.related })
  const { data: comment_id } = await say(mei, '只给朋友看')
  const refusal = { code: 0, msg: '内容不存在或已被删除' }
  expect(await say(bo, '我也想看')).toMatchObject(refusal)
  expect(await world.as(bo).call('comment/clist', { article_id: id })).toMatchObject(refusal)
  const thumb = { comment_id: comment_id!, type: 'add' }
  expect(await world.as(bo).call('comment/thumbs', thumb)).toMatchObject(refusal)
})

it('keeps those out whom the author or the answered person has blocked', async () => {
  const { world, mei, bo, chen, say } = square()
  const block = (by: User, other: User) =>
    world.db.insert(blocks).values({ user_id: by.id, blocked_id: other.id, created_at: 1 }).run()
  block(mei, bo)
  const { data: pid } = await say(chen, '好看')
  expect((await say(bo, '在吗')).msg).toBe('对方不接受你的评论')
  expect((await say(bo, '在吗', { pid })).msg).toBe('对方不接受你的评论')

  block(chen, mei)
  expect(await say(mei, '谢谢', { pid })).toMatchObject({ code: 0 })
  expect(await say(mei, '谢谢大家')).toMatchObject({ code: 1 })
})

it('deletes only own comments, and with them their replies', async () => {
  const { world, mei, bo, say, read } = square()
  const { data: pid } = await say(bo, '第一')
  await say(mei, '谢谢', { pid })
  await world.as(mei).call('comment/thumbs', { comment_id: pid!, type: 'add' })
  const { data } = await read(bo)
  expect(data).toMatchObject([{ id: pid, like: `[${mei.waste_id}]`, childs: [{ waste_id: mei.waste_id }] }])

  expect((await world.as(mei).call('comment/del', { id: pid! })).code).toBe(0)
  expect((await world.as(bo).call('comment/del', { id: pid! })).code).toBe(1)
  expect(await read(bo)).toMatchObject({ all: 0, data: [] })
})
