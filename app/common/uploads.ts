import type { Answer } from '#contract/call'
import type { ShopUpload } from '#contract/shop/account'
import type { ClipUpload, PictureUpload, VideoUpload } from '#contract/upload'
import { ask, showToast, withMask } from '@/kit/messages'
import { NoAnswer, upload } from '@/kit/request'
import { appServer, shopServer } from '@/settings'
import { useSession } from './session'

type Progress = (part: number) => void
/** The same file may go through `later`. */
type Upload<Data> = (file: Blob, progress?: Progress) => Promise<Answer<Data> & { later: boolean }>

/** An upload to one path. A refusal comes as an envelope too, whatever its status. */
function uploadTo<Data>(path: string, data?: Record<string, string>, server = appServer): Upload<Data> {
  return async (file, progress) => {
    const { token } = useSession().userInfo.value
    const options = { data, header: { Token: token }, progress }
    const reply = await upload(`${server}/api/common/${path}`, file, options)
    const answer = reply.data as Answer<Data> | null
    const later = reply.statusCode === 429
    return answer && 'code' in Object(answer)
      ? { ...answer, later }
      : { code: 0, msg: '异常错误!', data: null, later }
  }
}

// Each answers like a call: the file is stored only when `code` is 1, otherwise `msg` tells why not.

/** A picture for a post or a letter; answers its full address. */
export const uploadPicture = uploadTo<PictureUpload>('uploadimg')
/** A picture that this phone keeps for later; answers its full address, too. */
export const uploadSaved = uploadTo<PictureUpload>('uploadimg', { code: 'saved' })
/** An avatar or a background; answers its path in the bucket. */
export const uploadAvatar = uploadTo<PictureUpload>('uploadavatar')
/** A photo of an identity card, which the server keeps only with the form that follows. */
export const uploadCard = uploadTo<PictureUpload>('uploadavatar', { code: 'card' })

const shopUpload = uploadTo<ShopUpload>('upload', undefined, shopServer)
/** `tell` makes the text that the user reads of a refusal. */
const toShop =
  (tell = (msg: string) => msg): Upload<PictureUpload> =>
  async (file, progress) => {
    const answer = await shopUpload(file, progress)
    return answer.code === 1 ? { ...answer, data: answer.data.fullurl } : { ...answer, msg: tell(answer.msg) }
  }
/** Pictures for the shop server; each answers a full address. */
export const uploadToShop = toShop()
export const uploadHead = toShop(() => '上传图片失败')
export const uploadTaskPicture = toShop((msg) => `图片大小不能超过200kb,${msg}`)

export const uploadSound = uploadTo<ClipUpload>('upload', { code: '1' })
export const uploadVideo = uploadTo<VideoUpload>('upload', { code: '2' })

/** An uploaded picture, as reports and messages hold it. */
export const pictureRecord = (value: string) => ({ type: 'img', value, toppic: '', original: '' }) as const
/** An uploaded voice clip, as posts, letters and wishes hold it. */
export const soundRecord = ({ fullurl: value, seconds }: ClipUpload) =>
  ({ type: 'audio', value, toppic: '', original: '', seconds, audioPlay: true }) as const

let asked: Promise<boolean> | undefined

/**
 * Asks once for all files that have failed together. What was recorded or cut out exists nowhere else, so the question
 * waits for its answer also when a notice is tapped meanwhile.
 */
const wantsToRetry = (content = '网络连接失败，文件没有上传') =>
  (asked ??= ask({ content, confirm: '重试', ofPage: false }).finally(() => (asked = undefined)))

/**
 * Uploads a file behind a mask that tells how far it is. Resolves with what the server answers for a stored file;
 * with nothing when it is not stored, and the user knows why.
 */
export async function store<Data>(file: Blob, upload: Upload<Data>): Promise<Data | undefined> {
  const answer = await withMask('上传中...', (tell) =>
    upload(file, (part) => tell(`上传中...${part < 1 ? `${Math.floor(part * 100)}%` : ''}`)),
  ).catch((failure: unknown) => {
    if (!(failure instanceof NoAnswer)) throw failure
  })

  if (!answer || answer.later) return (await wantsToRetry(answer?.msg)) ? store(file, upload) : undefined
  if (answer.code === 1) return answer.data
  showToast(answer.msg)
}
