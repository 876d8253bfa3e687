import { join } from 'node:path'
import { Hono } from 'hono'
import { createMiddleware } from 'hono/factory'
import type { ShopUpload } from '#contract/shop/account'
import type { ClipUpload, PictureUpload, VideoUpload } from '#contract/upload'
import { answered, refused } from '../answer'
import type { Database } from '../database'
import { countUse } from '../limits'
import { userOfToken } from '../sessions'
import { originOf } from '../thisMachine'
import { addressOf, leaveToRecords } from './addresses'
import { nameFor } from './cards'
import { bucket } from './folders'
import { receiveFile } from './receive'
import { storePicture, storeSound, storeVideo } from './store'

const picture = { megabytes: 10, queue: 'quick' } as const
const sound = { megabytes: 20, queue: 'quick' } as const
const video = { megabytes: 100, queue: 'slow' } as const

/** What "common/upload" is sent for a sound. Videos come with another code, or with their size in place of one. */
const isSound = (code?: string) => code === '1'

const onlyUsers = (db: Database) =>
  createMiddleware<{ Variables: { user_id: number } }>(async (c, next) => {
    const user = userOfToken(db, c.req.header('token') ?? '')
    if (!user) return c.json(refused('请先登录'), 401)
    countUse({ uploads: user.id })
    // Whoever doesn't tell how much is coming may send the most.
    const bytes = Number(c.req.header('content-length') ?? Infinity)
    countUse({ megabytes: user.id }, Math.min(video.megabytes, Math.ceil(bytes / 2 ** 20)))
    c.set('user_id', user.id)
    await next()
  })

/** What a composer offers to send one day. Only its phone remembers it, for long. */
const isForLater = (code?: string) => code === 'saved'
/** A photo of an identity card, sent with its form. If that is refused for good, nothing may stay behind. */
const isForNow = (code?: string) => code === 'card'

const takePicture = (db: Database, request: Request, user_id: number) =>
  receiveFile(
    request,
    user_id,
    () => picture,
    async (scratch, code) => {
      const folder = isForLater(code) ? 'saved' : 'picture'
      const place = await storePicture(scratch, nameFor(db, user_id), folder)
      if (isForNow(code)) leaveToRecords(join(bucket, place))
      return place
    },
  )

/** What the shop server takes: pictures alone. */
export const shopUploads = (db: Database) =>
  new Hono().post('/upload', onlyUsers(db), async (c) => {
    const url = addressOf(await takePicture(db, c.req.raw, c.var.user_id), originOf(c))
    return c.json(answered<ShopUpload>({ url, fullurl: url }))
  })

/** The calls that take a file: multipart forms with the file in the field "file". */
export function uploads(db: Database) {
  const signedIn = onlyUsers(db)

  return new Hono()
    .post('/uploadimg', signedIn, async (c) => {
      const path = await takePicture(db, c.req.raw, c.var.user_id)
      return c.json(answered<PictureUpload>(addressOf(path, originOf(c))))
    })
    .post('/uploadavatar', signedIn, async (c) =>
      c.json(answered<PictureUpload>(await takePicture(db, c.req.raw, c.var.user_id))),
    )
    .post('/upload', signedIn, async (c) => {
      const boundsOf = (code?: string) => (isSound(code) ? sound : video)
      const take = (scratch: string, code?: string) =>
        isSound(code) ? takeSound(scratch, originOf(c)) : takeVideo(scratch, originOf(c))
      return c.json(answered(await receiveFile(c.req.raw, c.var.user_id, boundsOf, take)))
    })

  async function takeSound(scratch: string, origin: string): Promise<ClipUpload> {
    const { path, seconds } = await storeSound(scratch)
    return { fullurl: addressOf(path, origin), seconds }
  }

  async function takeVideo(scratch: string, origin: string): Promise<VideoUpload> {
    const { path, cover, seconds } = await storeVideo(scratch)
    return {
      fullurl: addressOf(path, origin),
      toppic: addressOf(cover, origin),
      seconds,
      url: path,
      toppic_short: cover,
    }
  }
}
