import { videoCalls } from '#contract/video'
import { accepted } from '../answer'
import {
  countWatchable,
  drawVideos,
  mayWatch,
  newestVideos,
  videoOf,
  videoRecords,
} from '../rules/video/videos'
import { serve } from '../serve'

/** So many videos come at a time. */
const BATCH = 20

export const video = serve(videoCalls, {
  'video/pagelist': (context, { navType, ...paging }) => newestVideos(context, navType, paging),

  'video/randvideolist': (context, { video_id }) => {
    const { db, user } = context
    const wanted = video_id !== '' && mayWatch(db, user, video_id) ? [video_id] : []
    const ids = [...new Set([...wanted, ...drawVideos(db, user, BATCH)])].slice(0, BATCH)
    const beside = { total: countWatchable(db, user), current_number: 0 }
    return accepted('', videoRecords(context, ids), beside)
  },

  'video/videoinfo': (context, { video_id }) =>
    [videoOf(context, video_id)].filter((video) => video !== undefined),
})
