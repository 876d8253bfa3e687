import { type Context, Hono, type MiddlewareHandler } from 'hono'
import { bodyLimit } from 'hono/body-limit'
import type { ClipUpload, PictureUpload, VideoUpload } from '#contract/upload'
import { answered, Refusal, refused } from '../answer'
import type { Database } from '../database'
import { userOfToken } from '../rules/sessions'
import { addressOf } from './addresses'
import { storePicture, storeSound, storeVideo } from './store'

/** The calls that take a file: multipart forms with the file in the field "file". */
export function uploads(db: Database, bucket: string) {
  const checkSession: MiddlewareHandler = async (c, next) =>
    userOfToken(db, c.req.header('token') ?? '') ? next() : c.json(refused('请先登录'), 401)
  const limitSize = bodyLimit({
    maxSize: 101 * 2 ** 20,
    onError: () => {
      throw new Refusal('文件太大了')
    },
  })

  return new Hono()
    .post('/uploadimg', checkSession, limitSize, async (c) => {
      const { file } = await readForm(c)
      return c.json(answered<PictureUpload>(addressOf(await storePicture(bucket, file), originOf(c))))
    })
    .post('/uploadavatar', checkSession, limitSize, async (c) => {
      const { file } = await readForm(c)
      return c.json(answered<PictureUpload>(await storePicture(bucket, file)))
    })
    .post('/upload', checkSession, limitSize, async (c) => {
      const { file, code } = await readForm(c)
      if (code === '1') {
        const { path, seconds } = await storeSound(bucket, file)
        return c.json(answered<ClipUpload>({ fullurl: addressOf(path, originOf(c)), seconds }))
      }
      // Short videos come with their size in place of a code.
      const { path, cover, seconds } = await storeVideo(bucket, file)
      return c.json(
        answered<VideoUpload>({
          fullurl: addressOf(path, originOf(c)),
          toppic: addressOf(cover, originOf(c)),
          seconds,
          url: path,
          toppic_short: cover,
        }),
      )
    })
}

async function readForm(c: Context) {
  const { file, code } = await c.req.parseBody()
  if (!(file instanceof File)) throw new Refusal('请选择文件')
  return { file, code }
}

const originOf = (c: Context) => new URL(c.req.url).origin
