import { expect, it } from 'vitest'
import type { Sent } from '#contract/call'
import type { videoUploadCalls } from '#contract/videoUpload'
import { videos } from '../tables/videos'
import { createWorld } from '../world'

type Video = Sent<(typeof videoUploadCalls)['video/create']>

const bucket = 'http://localhost/oss'
const sea: Video = {
  title: '看海',
  describe: '',
  cate_ids: '',
  cover_url: '',
  video_width: 360,
  video_height: 640,
  video_url: `${bucket}/video/a.mp4`,
  video_image_url: `${bucket}/cover/a.jpg`,
}

function createUploaders() {
  const world = createWorld()
  const [mei, lin] = [world.as(world.person()), world.as(world.person())]
  const submit = (video: Partial<Video>) => mei.call('video/create', { ...sea, ...video })
  return { ...world, mei, lin, submit }
}

it('lets others see a video of a series once the operator has let it through', async () => {
  const { mei, lin, submit, desk } = createUploaders()
  await mei.call('video/createseries', { name: '夏天' })
  const [series] = (await mei.call('video/getseries', {})).data!.data
  const inSeries = { video_series_id: series!.id }
  for (const title of ['第一天', '第二天', '第二天']) {
    const video = {
      title,
      purchase_id: title,
      video_url: `${bucket}/video/${title === '第一天' ? 1 : 2}.mp4`,
    }
    expect(await submit({ ...inSeries, ...video })).toMatchObject({ code: 1 })
    expect(await submit({ ...inSeries, ...video, purchase_id: '' })).toMatchObject({ code: 0 })
  }

  const listed = async (viewer: typeof mei) =>
    (await viewer.call('video/getseriesvideolist', inSeries)).data!.data.map(
      ({ title, sort_num }) => `${sort_num} ${title}`,
    )
  expect(await listed(mei)).toEqual(['2 第二天', '1 第一天'])
  expect(await listed(lin)).toEqual([])

  const waiting = (await desk.call('decisions', {})).data!
  expect(waiting).toMatchObject([{ title: 'New video', videos: ['/oss/video/1.mp4'] }, {}])
  await desk.call('decisions', { id: waiting[0]!.id, accept: true })
  await desk.call('decisions', { id: waiting[1]!.id, accept: false, reason: '画面不清晰' })
  expect(await listed(lin)).toEqual(['1 第一天'])
  expect(await listed(mei)).toHaveLength(2)
})

it.each([
  [{ title: '海'.repeat(16) }, '标题长度超出，请修改!'],
  [{ describe: '长'.repeat(91) }, '描述长度超出，请修改!'],
  [{ video_url: '' }, '请上传视频!'],
  [{ video_series_id: 7 }, '视频集不存在'],
  [{ video_url: 'https://a.cn/b.mp4' }, '只能发送从相册或表情中选择的文件'],
])('refuses %o', async (video, msg) => {
  const { submit, db } = createUploaders()
  expect(await submit(video)).toMatchObject({ code: 0, msg })
  expect(db.select().from(videos).all()).toEqual([])
})

it('offers the keywords that were added last first, each once', async () => {
  const { mei, lin, wait } = createUploaders()
  for (const name of ['旅行', '美食', '旅行']) {
    expect(await mei.call('video/createcate', { name })).toMatchObject({ code: 1 })
    wait(1)
  }
  expect(await mei.call('video/createcate', { name: ' ' })).toMatchObject({ code: 0 })
  const { data } = await lin.call('video/getcate', {})
  expect(data!.data.map(({ name }) => name)).toEqual(['旅行', '美食'])
})
