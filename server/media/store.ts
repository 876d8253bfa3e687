import { randomUUID } from 'node:crypto'
import { mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { dirname, join } from 'node:path'
import { Refusal } from '../answer'
import { ffmpeg } from './ffmpeg'
import { type Kind, kindOf, pictureKinds, soundKinds, videoKinds } from './kinds'

const MEGABYTE = 2 ** 20

async function expectKind(file: Blob, kinds: Kind[], megabytes: number, refusal: string) {
  if (file.size > megabytes * MEGABYTE) throw new Refusal(`文件不能超过${megabytes}M`)
  const kind = await kindOf(file, kinds)
  if (!kind) throw new Refusal(refusal)
  return kind
}

/** A place under a name of the server's own: no name from outside ever reaches the disk. */
async function newPlace(bucket: string, folder: string, extension: string) {
  const path = `${folder}/${randomUUID()}.${extension}`
  await mkdir(dirname(join(bucket, path)), { recursive: true })
  return path
}

/** Keeps a picture in the bucket and answers its path there. */
export async function storePicture(bucket: string, file: Blob) {
  const { extension } = await expectKind(file, pictureKinds, 10, '请选择图片文件')
  const path = await newPlace(bucket, 'picture', extension)
  await writeFile(join(bucket, path), file.stream())
  return path
}

export async function storeSound(bucket: string, file: Blob) {
  const kind = await expectKind(file, soundKinds, 20, '请选择音频文件')
  return storeClip(bucket, 'sound', file, kind, ['-map', '0:a:0'])
}

export async function storeVideo(bucket: string, file: Blob) {
  const kind = await expectKind(file, videoKinds, 100, '请选择视频文件')
  const clip = await storeClip(bucket, 'video', file, kind, ['-map', '0:v:0', '-map', '0:a:0?'])
  const cover = await newPlace(bucket, 'cover', 'jpg')
  // Of the first frames the most typical one: the very first is often black.
  const look = `thumbnail=50,scale='min(720,iw)':-2`
  const clipFile = join(bucket, clip.path)
  const report = await ffmpeg('-i', clipFile, '-vf', look, '-frames:v', '1', join(bucket, cover))
  if (!report) return refuse(bucket, clip.path)
  return { ...clip, cover }
}

const repack = '-c copy -strict experimental -map_metadata:g -1 -movflags +faststart'.split(' ')

/**
 * Packs the same sound and pictures anew, without the place of recording and with the length that browsers
 * leave out of what they record, so that players can show and seek it.
 */
async function storeClip(bucket: string, folder: string, file: Blob, kind: Kind, tracks: string[]) {
  const scratch = await mkdtemp(join(tmpdir(), 'wenlo-'))
  try {
    const sent = join(scratch, 'sent')
    await writeFile(sent, file.stream())
    const path = await newPlace(bucket, folder, kind.extension)
    const report = await ffmpeg('-f', kind.reader!, '-i', sent, ...tracks, ...repack, join(bucket, path))
    const seconds = report && lastTime(report)
    if (!seconds) return await refuse(bucket, path)
    return { path, seconds }
  } finally {
    await rm(scratch, { recursive: true })
  }
}

async function refuse(bucket: string, path: string): Promise<never> {
  await rm(join(bucket, path), { force: true })
  throw new Refusal('文件已损坏或格式不受支持')
}

/** The time that the report ends with, as "00:00:05"; at least a second. */
function lastTime(report: string) {
  const [, hours, minutes, seconds] = [...report.matchAll(/time=(\d+):(\d+):(\d+\.\d+)/g)].at(-1) ?? []
  if (!hours) return undefined
  const length = Math.max(1, Math.round(Number(hours) * 3600 + Number(minutes) * 60 + Number(seconds)))
  return new Date(length * 1000).toISOString().slice(11, 19)
}
