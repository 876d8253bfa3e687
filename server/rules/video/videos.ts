import { and, desc, eq, inArray, max, or, sql } from 'drizzle-orm'
import type { PagedData } from '#contract/call'
import { Commented } from '#contract/comment'
import { Mark } from '#contract/marks'
import { type Video, VideoList } from '#contract/video'
import type { Database } from '../../database'
import { addressOf } from '../../media/addresses'
import { countOf, idsFrom, idsOf, type Paging, uncountedPage } from '../../queries'
import type { Context } from '../../serve'
import { type User, users } from '../../tables/users'
import { keywords_of_videos, video_keywords, video_series, videos } from '../../tables/videos'
import { isUnparted } from '../people/blocks'
import { followedIds } from '../people/follows'
import { giftScenes } from '../gifts'
import { livesIn } from '../people/people'
import { publicProfile } from '../people/profiles'
import { commentsBelow, giftsFor, marksOn } from '../reactions'

/**
 * Videos that wait for the operator are there for their uploaders alone. The plus signs keep SQLite from gathering all
 * others by an index, where a list reads only a few in the order of their ids.
 */
export const watchableBy = (viewer: User) =>
  or(eq(sql`+${videos.approved}`, 1), eq(sql`+${videos.user_id}`, viewer.id))!

/** In a query on `videos`: what lists bring to a user. */
const isOffered = (db: Database, viewer: User) =>
  and(watchableBy(viewer), isUnparted(db, viewer.id, videos.user_id))!

/** Whether a user finds a video with this id. */
export const mayWatch = (db: Database, viewer: User, id: number) =>
  countOf(db, videos, and(eq(videos.id, id), watchableBy(viewer))) > 0

/** How many videos a user may watch. Both parts are counted in an index. */
export const countWatchable = (db: Database, viewer: User) =>
  countOf(db, videos, eq(videos.approved, true)) +
  countOf(db, videos, and(eq(videos.user_id, viewer.id), eq(videos.approved, false)))

/** Videos as records, in the order of their ids. */
export function videoRecords({ db, origin }: Context, ids: number[]): Video[] {
  const rows = db
    .select({ video: videos, uploader: users, series: video_series.name, ...surroundings(db) })
    .from(videos)
    .innerJoin(users, eq(users.id, videos.user_id))
    .leftJoin(video_series, eq(video_series.id, videos.video_series_id))
    .where(inArray(videos.id, ids))
    .all()
  const found = new Map(rows.map((row) => [row.video.id, row]))
  return ids.flatMap((id) => {
    const row = found.get(id)
    if (!row) return []
    const { video, uploader, series, ...counted } = row
    const { title, describe, video_width, video_height, share_number } = video
    return {
      id,
      title,
      describe,
      video_width,
      video_height,
      share_number,
      ...counted,
      waste_id: uploader.waste_id,
      user: publicProfile(uploader),
      video_url: addressOf(video.video_url, origin),
      cover_url: addressOf(video.cover_url, origin),
      video_image_url: addressOf(video.video_image_url, origin),
      ser_name: series ?? '',
      vod_id: String(id),
    }
  })
}

/** A video by its id, if the user may watch it. */
export const videoOf = (context: Context, id: number) =>
  mayWatch(context.db, context.user, id) ? videoRecords(context, [id])[0] : undefined

/** In a query on `videos`: what other tables know of each. */
function surroundings(db: Database) {
  const keyword = sql`json_object('id', ${video_keywords.id}, 'name', ${video_keywords.name})`
  const cates = db
    .select({ all: sql`json_group_array(${keyword} order by ${keywords_of_videos.position})` })
    .from(keywords_of_videos)
    .innerJoin(video_keywords, eq(video_keywords.id, keywords_of_videos.keyword_id))
    .where(eq(keywords_of_videos.video_id, videos.id))
  return {
    cates: sql`${cates}`.mapWith((text: string) => JSON.parse(text) as Video['cates']).as('cates'),
    like_number: marksOn(db, Mark.likeVideo, videos.id).as('like_number'),
    collection_number: marksOn(db, Mark.collectVideo, videos.id).as('collection_number'),
    talks: commentsBelow(db, Commented.video, videos.id).as('talks'),
    gift_number: giftsFor(db, giftScenes.video, videos.id).as('gift_number'),
  }
}

/** A video for strangers outside the app, and its uploader. */
export const publicVideo = (db: Database, id: number) =>
  db
    .select({ video: videos, author: users })
    .from(videos)
    .innerJoin(users, eq(users.id, videos.user_id))
    .where(and(eq(videos.id, id), eq(videos.approved, true)))
    .get()

/** A page of the newest videos: all of them, or those of followed users or of the user's city. */
export function newestVideos(
  context: Context,
  list: (typeof VideoList)[keyof typeof VideoList],
  paging: Paging,
): PagedData<Video> {
  const { db, user } = context
  const uploaders = {
    [VideoList.newest]: undefined,
    [VideoList.followed]: followedIds(db, user),
    [VideoList.sameCity]: db.select({ id: users.id }).from(users).where(livesIn(user.city_name)),
  }[list]
  const listed = and(isOffered(db, user), uploaders && inArray(videos.user_id, uploaders))
  const newest = db.select({ id: videos.id }).from(videos).where(listed).orderBy(desc(videos.id))
  const page = uncountedPage(newest, paging)
  return { ...page, data: videoRecords(context, idsOf(page.data)) }
}

/** Videos are drawn from this many neighbours, since drawing from all would take longer with each new one. */
const DRAWN_FROM = 400

/** The ids of a few videos to watch, others each time. */
export function drawVideos(db: Database, viewer: User, most: number) {
  const { last } = db
    .select({ last: max(videos.id) })
    .from(videos)
    .get()!
  const neighbours = idsFrom(db, Math.random() * (last ?? 0), DRAWN_FROM, videos.id, isOffered(db, viewer))
  return idsOf(
    db
      .select({ id: videos.id })
      .from(videos)
      .where(inArray(videos.id, neighbours))
      .orderBy(sql`random()`)
      .limit(most)
      .all(),
  )
}
