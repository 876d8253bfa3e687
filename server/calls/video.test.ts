import { expect, it } from 'vitest'
import { Commented } from '#contract/comment'
import { Mark } from '#contract/marks'
import { VideoList } from '#contract/video'
import type { User } from '../tables/users'
import { videos } from '../tables/videos'
import { createWorld } from '../world'

function createStudio() {
  const world = createWorld()
  const publish = (uploader: User, given: Partial<typeof videos.$inferInsert> = {}) =>
    world.db
      .insert(videos)
      .values({
        user_id: uploader.id,
        video_url: 'video/a.mp4',
        video_image_url: 'cover/a.jpg',
        approved: true,
        createtime: 0,
        ...given,
      })
      .returning()
      .get().id
  return { ...world, publish }
}

it('shows a video that waits for the operator to its uploader alone', async () => {
  const { person, as, publish } = createStudio()
  const [mei, bo] = [person(), person()]
  const id = publish(mei, { approved: false })
  for (const [user, found] of [
    [mei, [id]],
    [bo, []],
  ] as const) {
    const phone = as(user)
    const ids = (rows: { id: number }[] | undefined) => rows?.map((row) => row.id)
    expect(ids((await phone.call('video/pagelist', {})).data?.data)).toEqual(found)
    expect(ids((await phone.call('video/videoinfo', { video_id: id })).data ?? [])).toEqual(found)
    const drawn = await phone.call('video/randvideolist', { video_id: id })
    expect(ids(drawn.data ?? [])).toEqual(found)
    expect(drawn).toMatchObject({ total: found.length })
    const like = await phone.call('favorite/create', { classify: Mark.likeVideo, article_id: id })
    expect(like.code).toBe(found.length)
  }
})

it('draws twenty different videos, the wanted one at its place', async () => {
  const { person, as, publish } = createStudio()
  const mei = person()
  const ids = Array.from({ length: 30 }, () => publish(mei))
  for (const video_id of ids) {
    const drawn = await as(mei).call('video/randvideolist', { video_id })
    if (drawn.code !== 1) throw new Error(drawn.msg)
    expect(drawn.total).toBe(30)
    expect(new Set(drawn.data.map(({ id }) => id)).size).toBe(20)
    expect(drawn.data[drawn.current_number]).toMatchObject({ id: video_id })
  }
})

it('lists the newest videos, those of followed users and those of the same city', async () => {
  const { person, as, publish } = createStudio()
  const [mei, bo, hidden, lan] = [
    person({ city_name: '杭州市' }),
    person({ city_name: '杭州市' }),
    person({ city_name: '杭州市', sets: { is_hide_area: 1 } }),
    person({ city_name: '成都市' }),
  ]
  const [ofBo, ofHidden, ofLan] = [publish(bo), publish(hidden), publish(lan)]
  await as(mei).call('favorite/create', { classify: Mark.follow, target_id: lan.waste_id })
  const listed = async (navType?: 0 | 1 | 2) => {
    const { data } = await as(mei).call('video/pagelist', { navType })
    return [data?.total, ...data!.data.map(({ id }) => id)]
  }
  expect(await listed()).toEqual([3, ofLan, ofHidden, ofBo])
  expect(await listed(VideoList.followed)).toEqual([1, ofLan])
  expect(await listed(VideoList.sameCity)).toEqual([1, ofBo])
})

it('counts a like and a collection once, however often they are asked for', async () => {
  const { person, as, publish } = createStudio()
  const [mei, bo] = [person(), person()]
  const id = publish(mei)
  const phone = as(bo)
  for (const classify of [Mark.likeVideo, Mark.collectVideo]) {
    const mark = { classify, article_id: id }
    expect((await phone.call('favorite/create', mark)).code).toBe(1)
    expect((await phone.call('favorite/create', mark)).code).toBe(0)
  }
  expect((await phone.call('video/videoinfo', { video_id: id })).data).toMatchObject([
    { like_number: 1, collection_number: 1 },
  ])
  const own = await phone.call('user/review', {})
  expect(own.data?.userinfo).toMatchObject({ thumbsvideo: [id], collectionvideo: [id] })
})

it('leaves nothing of the videos of a closed account with those who liked and discussed them', async () => {
  const { person, as, publish } = createStudio()
  const [mei, bo] = [person(), person()]
  const article_id = publish(mei)
  const phone = as(bo)
  const children = [{ name: 'text' as const, text: '好看' }]
  const written = { use_type: Commented.video, article_id, describe: [{ name: 'div' as const, children }] }
  expect(await phone.call('comment/add', written)).toMatchObject({ code: 1 })
  await phone.call('favorite/create', { classify: Mark.likeVideo, article_id })

  const lists = async () => [
    (await phone.call('notice/mycomment', {})).data?.total,
    (await phone.call('user/review', {})).data?.userinfo.thumbsvideo.length,
  ]
  expect(await lists()).toEqual([1, 1])
  await as(mei).call('zuser/logoff', {})
  expect(await lists()).toEqual([0, 0])
})
