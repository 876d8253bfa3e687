import { videoUploadCalls } from '#contract/videoUpload'
import { accepted } from '../answer'
import { once } from '../rules/money/purchases'
import { addVideoLabel, seriesVideos, submitVideo, videoLabels } from '../rules/video/videoUploads'
import { serve } from '../serve'
import { video_keywords, video_series } from '../tables/videos'

export const videoUpload = serve(videoUploadCalls, {
  'video/getcate': ({ db }, wanted) => videoLabels(db, video_keywords, wanted),
  'video/getseries': ({ db }, wanted) => videoLabels(db, video_series, wanted),
  'video/createcate': (context, { name }) => addVideoLabel(context, video_keywords, name),
  'video/createseries': (context, { name }) => addVideoLabel(context, video_series, name),

  'video/getseriesvideolist': (context, { video_series_id }) => ({
    data: seriesVideos(context, video_series_id),
  }),

  'video/create': (context, { purchase_id, ...video }) => {
    once(context, purchase_id, () => submitVideo(context, video))
    return accepted('提交成功,审核中..')
  },
})
