import { randomUUID } from 'node:crypto'
import { copyFile, mkdir, readFile, writeFile } from 'node:fs/promises'
import { extname, join } from 'node:path'
import { Refusal } from '../answer'
import { ffmpeg } from './ffmpeg'
import { heicKinds, type Kind, kindOf, pictureKinds, soundKinds, videoKinds } from './kinds'

// A file that has arrived lies as `sent` in a folder of its own. It is worked on there, so that nothing half done ever
// lies in the bucket.

/** Keeps a picture in the bucket and answers its path there. */
export async function storePicture(bucket: string, scratch: string) {
  const sent = join(scratch, 'sent')
  if (await kindOf(sent, heicKinds)) throw new Refusal('暂不支持HEIC格式，请换成JPG或PNG图片')
  const { extension, reader, isForeign, isMoving } = await expectKind(sent, pictureKinds, '请选择图片文件')
  const read = isMoving ? await firstPicture(sent, join(scratch, 'first.webp')) : sent
  const jpeg = join(scratch, 'picture.jpg')
  const output = isForeign ? ['-q:v', '2', jpeg] : ['-f', 'null', '-']
  // What doesn't decode would be a hole in every page that shows it.
  if (!/frame= *1\b/.test(await convert('-f', reader!, '-i', read, '-frames:v', '1', ...output)))
    throw broken()
  return isForeign ? keep(bucket, 'picture', jpeg) : keep(bucket, 'picture', sent, `.${extension}`)
}

/** Makes the first picture of a moving WebP a file of its own. */
async function firstPicture(sent: string, first: string) {
  const file = await readFile(sent)
  // Behind the name of a frame, 20 bytes tell its size, place and time.
  const picture = file.subarray(file.indexOf('ANMF') + 24)
  const head = Buffer.from('RIFF    WEBP')
  head.writeUInt32LE(picture.length + 4, 4)
  await writeFile(first, [head, picture])
  return first
}

export async function storeSound(bucket: string, scratch: string) {
  const { clip, seconds } = await repack(scratch, soundKinds, '请选择音频文件', ['-map', '0:a:0'])
  return { path: await keep(bucket, 'sound', clip), seconds }
}

export async function storeVideo(bucket: string, scratch: string) {
  const tracks = ['-map', '0:v:0', '-map', '0:a:0?']
  const { clip, seconds } = await repack(scratch, videoKinds, '请选择视频文件', tracks)
  const cover = join(scratch, 'cover.jpg')
  // Of the first frames the most typical one: the very first is often black. All of them are held in memory, so they
  // are scaled before.
  const look = `scale='min(720,iw)':-2,thumbnail=50`
  await convert('-i', clip, '-vf', look, '-frames:v', '1', cover)
  return { path: await keep(bucket, 'video', clip), cover: await keep(bucket, 'cover', cover), seconds }
}

async function expectKind(file: string, kinds: Kind[], refusal: string) {
  const kind = await kindOf(file, kinds)
  if (!kind) throw new Refusal(refusal)
  return kind
}

/** Keeps a finished file under a name of the server's own: no name from outside ever reaches the disk. */
async function keep(bucket: string, folder: string, file: string, extension = extname(file)) {
  const path = `${folder}/${randomUUID()}${extension}`
  await mkdir(join(bucket, folder), { recursive: true })
  await copyFile(file, join(bucket, path))
  return path
}

const asItIs = '-c copy -strict experimental -map_metadata:g -1 -movflags +faststart'.split(' ')

/**
 * Packs the same sound and pictures anew, without the place of recording and with the length that browsers
 * leave out of what they record, so that players can show and seek it.
 */
async function repack(scratch: string, kinds: Kind[], refusal: string, tracks: string[]) {
  const sent = join(scratch, 'sent')
  const { reader, extension } = await expectKind(sent, kinds, refusal)
  const clip = join(scratch, `clip.${extension}`)
  const report = await convert('-f', reader!, '-i', sent, ...tracks, ...asItIs, clip)
  return { clip, seconds: lastTime(report) }
}

const broken = () => new Refusal('文件已损坏或格式不受支持')

async function convert(...options: string[]) {
  const report = await ffmpeg(...options)
  if (!report) throw broken()
  return report
}

/** The time that the report ends with, as "00:00:05"; at least a second. */
function lastTime(report: string) {
  const [, hours, minutes, seconds] = [...report.matchAll(/time=(\d+):(\d+):(\d+\.\d+)/g)].at(-1) ?? []
  if (!hours) throw broken()
  const length = Math.max(1, Math.round(Number(hours) * 3600 + Number(minutes) * 60 + Number(seconds)))
  return new Date(length * 1000).toISOString().slice(11, 19)
}
