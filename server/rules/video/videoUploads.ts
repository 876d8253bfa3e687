import { and, desc, eq, inArray, max } from 'drizzle-orm'
import type { Received } from '#contract/call'
import { videoLabelRefusal } from '#contract/titles'
import {
  LONGEST_VIDEO_DESCRIBE,
  LONGEST_VIDEO_TITLE,
  type SeriesVideo,
  type VideoLabel,
  type videoUploadCalls,
} from '#contract/videoUpload'
import { Refusal } from '../../answer'
import type { Database, Work } from '../../database'
import { countUse } from '../../limits'
import { bucketPlaceOf } from '../../media/addresses'
import { beginsWith, countOf, type Paging, rowsOfPage } from '../../queries'
import type { Context } from '../../serve'
import type { PendingDecision } from '../../tables/decisions'
import { keywords_of_videos, video_keywords, video_series, videos } from '../../tables/videos'
import { askOperator, because, namedLines, tellOutcome } from '../operator'
import { watchableBy } from './videos'

type Labels = typeof video_keywords | typeof video_series

/** The keywords or series that begin with a text; those that users have added last come first. */
export function videoLabels(
  db: Database,
  table: Labels,
  { keyword, ...paging }: Paging & { keyword: string },
): { data: VideoLabel[] } {
  const { id, name, added_at } = table
  const named = keyword ? beginsWith(name, keyword) : undefined
  const labels = db.select({ id, name }).from(table).where(named).orderBy(desc(added_at), desc(id))
  return { data: rowsOfPage(labels, paging) }
}

export function addVideoLabel({ db, user, now }: Context, table: Labels, typed: string) {
  const name = typed.trim()
  const refused = videoLabelRefusal(name)
  if (refused) throw new Refusal(refused)
  countUse({ titles: user.id })
  db.insert(table)
    .values({ name, added_at: now })
    // Somebody has added it before: it is among the newest again.
    .onConflictDoUpdate({ target: table.name, set: { added_at: now } })
    .run()
}

/** The videos of a series that a user may see, the latest first. */
export const seriesVideos = ({ db, user }: Context, video_series_id: number): SeriesVideo[] =>
  db
    .select({ id: videos.id, title: videos.title, sort_num: videos.sort_num })
    .from(videos)
    .where(and(eq(videos.video_series_id, video_series_id), watchableBy(user)))
    .orderBy(desc(videos.sort_num), desc(videos.id))
    .limit(100)
    .all()

/** The next place in a series. */
function placeIn(db: Database, video_series_id: number) {
  if (!countOf(db, video_series, eq(video_series.id, video_series_id))) throw new Refusal('视频集不存在')
  const last = db
    .select({ sort_num: max(videos.sort_num) })
    .from(videos)
    .where(eq(videos.video_series_id, video_series_id))
    .get()
  return (last?.sort_num ?? 0) + 1
}

type Submitted = Omit<Received<(typeof videoUploadCalls)['video/create']>, 'purchase_id'>

/** Takes a short video, which others see once an operator has let it through, and answers its id. */
export function submitVideo(context: Context, { cate_ids, video_series_id, ...video }: Submitted) {
  const { db, user, now, origin } = context
  if (video.title.length > LONGEST_VIDEO_TITLE) throw new Refusal('标题长度超出，请修改!')
  if (video.describe.length > LONGEST_VIDEO_DESCRIBE) throw new Refusal('描述长度超出，请修改!')
  const video_url = bucketPlaceOf(video.video_url, origin)
  if (!video_url) throw new Refusal('请上传视频!')
  if (countOf(db, videos, and(eq(videos.user_id, user.id), eq(videos.video_url, video_url))))
    throw new Refusal('这个视频已经提交过了')
  const place = video_series_id
    ? { video_series_id, sort_num: placeIn(db, video_series_id) }
    : { video_series_id: null, sort_num: 0 }
  countUse({ posts: user.id })

  const { id } = db
    .insert(videos)
    .values({
      ...video,
      ...place,
      video_url,
      video_image_url: bucketPlaceOf(video.video_image_url, origin),
      cover_url: bucketPlaceOf(video.cover_url, origin),
      user_id: user.id,
      createtime: now,
    })
    .returning({ id: videos.id })
    .get()

  const known = db.select().from(video_keywords).where(inArray(video_keywords.id, cate_ids)).all()
  for (const { id: keyword_id } of known)
    db.insert(keywords_of_videos)
      .values({ video_id: id, keyword_id, position: cate_ids.indexOf(keyword_id) })
      .run()
  askOperator(context, { kind: 'video', user_id: user.id, target_id: id })
  return id
}

const submittedVideo = (db: Database, { target_id }: PendingDecision) =>
  db.select().from(videos).where(eq(videos.id, target_id!)).get()!

export const videoCheck = {
  title: 'New video',
  accepting: 'show it to everybody',

  show(db: Database, decision: PendingDecision) {
    const { title, describe, cover_url, video_image_url, video_url } = submittedVideo(db, decision)
    return {
      lines: namedLines({ 标题: title, 描述: describe }),
      pictures: [cover_url, video_image_url].filter(Boolean),
      videos: [video_url],
    }
  },

  /** One that is refused stays with its uploader. */
  decide(work: Work, decision: PendingDecision, accept: boolean, reason: string) {
    const { id, title, user_id } = submittedVideo(work.db, decision)
    if (accept) work.db.update(videos).set({ approved: true }).where(eq(videos.id, id)).run()
    const memo = `你的视频${title && `“${title}”`}${accept ? '已通过审核' : `未通过审核。${because(reason)}`}`
    tellOutcome(work, user_id, { title: '短视频审核', memo, url: `/pages/publish/videolist?vid=${id}` })
  },
}
