import type { Answer } from '#contract/call'
import type { ClipUpload, PictureUpload, VideoUpload } from '#contract/upload'
import { upload } from '@/kit/request'
import { appServer } from '@/settings'
import { ServerFailure } from './failures'
import { useSession } from './session'

async function send<Data>(path: string, file: Blob, data?: Record<string, string>) {
  const { token } = useSession().userInfo.value
  const reply = await upload(`${appServer}/api/common/${path}`, file, { data, header: { Token: token } })
  // A refused file answers 422, with the reason in the envelope.
  if (reply.statusCode !== 200 && reply.statusCode !== 422)
    throw new ServerFailure(reply.statusCode, reply.data)
  return reply.data as Answer<Data>
}

// Each answers like a call: the file is stored only when `code` is 1, otherwise `msg` tells why not.

/** A picture for a post or a letter; answers its full address. */
export const uploadPicture = (file: Blob) => send<PictureUpload>('uploadimg', file)
/** An avatar or a background; answers its path in the bucket. */
export const uploadAvatar = (file: Blob) => send<PictureUpload>('uploadavatar', file)
export const uploadSound = (file: Blob) => send<ClipUpload>('upload', file, { code: '1' })
export const uploadVideo = (file: Blob) => send<VideoUpload>('upload', file, { code: '2' })
