import { existsSync, renameSync, utimesSync } from 'node:fs'
import { join } from 'node:path'
import { Refusal } from '../answer'
import { onceWritten } from '../database'
import { settings } from '../settings'
import { bucket, cards, unnamed } from './folders'

// Every phone reaches the server by a name of its own. So records are stored with the places of their files, and
// each phone is answered full addresses under the name that it used itself.

/** The address of a file for a phone that reaches the server at `origin`. */
export function addressOf(place: string, origin: string) {
  if (!place || /^https?:/.test(place)) return place
  return place.startsWith('/') ? origin + place : `${origin}/oss/${place}`
}

/** Uploads have names of the server's own. */
const uploaded = /[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}/

/** From now on the file stays only as long as a record names it, see `unnamed.mjs`. */
export const leaveToRecords = (file: string) => utimesSync(file, 0, 0)

/** To be called for each file that a record is about to name. One on its way out returns. */
export function keepFile(place: string) {
  if (!uploaded.test(place)) return
  const folder = [bucket, cards, unnamed].find((folder) => existsSync(join(folder, place)))
  if (!folder) throw new Refusal('有图片或录音已过期，请删除后重新添加')
  const file = join(folder === unnamed ? bucket : folder, place)
  if (folder === unnamed) renameSync(join(unnamed, place), file)
  // A letter may be taken back a moment later, and its picture has to go with it. That of a refused one is still in a
  // draft.
  if (!place.startsWith('saved/')) onceWritten(() => leaveToRecords(file))
}

/**
 * The place of a file that a phone names by its address. Whoever sees the file calls its server, so that may only
 * be this one or the one of the GIFs.
 */
export function placeOf(address: string, origin: string) {
  if (!address) return ''
  const root = `${origin}/oss/`
  if (URL.canParse(address, root)) {
    const { host, pathname, href } = new URL(address, root)
    // A place must not read as an address itself: "/oss/https://…" would name a stranger's server.
    if (host === new URL(root).host && /^\/(oss|assets)(\/[\w-][\w.-]*)+$/.test(pathname)) {
      const place = pathname.replace(/^\/oss\//, '')
      keepFile(place)
      return place
    }
    if (settings.gifCatalogue && host === new URL(settings.gifCatalogue).host) return href
  }
  throw new Refusal('只能发送从相册或表情中选择的文件')
}

/** The same for what others see of a user for long: only files in the bucket. */
export function bucketPlaceOf(address: string, origin: string) {
  const place = placeOf(address, origin)
  if (/^(\/|https?:)/.test(place)) throw new Refusal('请重新上传图片或录音')
  return place
}

/** The fields of records that name files. */
const fileFields = new Set(['value', 'toppic', 'original', 'image', 'animation_url', 'iconPath', 'url'])

/** A record as JSON text, the names of its files changed by one of the functions above. */
export const jsonOf = (record: unknown, nameOf: typeof addressOf, origin: string) =>
  JSON.stringify(record, (field, value: unknown) =>
    fileFields.has(field) && typeof value === 'string' ? nameOf(value, origin) : value,
  )
