import { randomUUID } from 'node:crypto'
import { copyFile, mkdir, mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { extname, join } from 'node:path'
import { Refusal } from '../answer'
import { ffmpeg } from './ffmpeg'
import { type Kind, kindOf, pictureKinds, soundKinds, videoKinds } from './kinds'

// Each file is worked on in a folder of its own, so that nothing half done ever lies in the bucket.

/** Keeps a picture in the bucket and answers its path there. */
export async function storePicture(bucket: string, file: Blob) {
  const { extension } = await expectKind(file, pictureKinds, 10, '请选择图片文件')
  return inScratch(async (scratch) => {
    const picture = join(scratch, `picture.${extension}`)
    await writeFile(picture, file.stream())
    return keep(bucket, 'picture', picture)
  })
}

export async function storeSound(bucket: string, file: Blob) {
  const kind = await expectKind(file, soundKinds, 20, '请选择音频文件')
  return inScratch(async (scratch) => {
    const { clip, seconds } = await repack(scratch, file, kind, ['-map', '0:a:0'])
    return { path: await keep(bucket, 'sound', clip), seconds }
  })
}

export async function storeVideo(bucket: string, file: Blob) {
  const kind = await expectKind(file, videoKinds, 100, '请选择视频文件')
  return inScratch(async (scratch) => {
    const { clip, seconds } = await repack(scratch, file, kind, ['-map', '0:v:0', '-map', '0:a:0?'])
    const cover = join(scratch, 'cover.jpg')
    // Of the first frames the most typical one: the very first is often black.
    const look = `thumbnail=50,scale='min(720,iw)':-2`
    await convert('-i', clip, '-vf', look, '-frames:v', '1', cover)
    return { path: await keep(bucket, 'video', clip), cover: await keep(bucket, 'cover', cover), seconds }
  })
}

async function expectKind(file: Blob, kinds: Kind[], megabytes: number, refusal: string) {
  if (file.size > megabytes * 2 ** 20) throw new Refusal(`文件不能超过${megabytes}M`)
  const kind = await kindOf(file, kinds)
  if (!kind) throw new Refusal(refusal)
  return kind
}

async function inScratch<Result>(work: (scratch: string) => Promise<Result>) {
  const scratch = await mkdtemp(join(tmpdir(), 'wenlo-'))
  try {
    return await work(scratch)
  } finally {
    await rm(scratch, { recursive: true })
  }
}

/** Keeps a finished file under a name of the server's own: no name from outside ever reaches the disk. */
async function keep(bucket: string, folder: string, file: string) {
  const path = `${folder}/${randomUUID()}${extname(file)}`
  await mkdir(join(bucket, folder), { recursive: true })
  await copyFile(file, join(bucket, path))
  return path
}

const asItIs = '-c copy -strict experimental -map_metadata:g -1 -movflags +faststart'.split(' ')

/**
 * Packs the same sound and pictures anew, without the place of recording and with the length that browsers
 * leave out of what they record, so that players can show and seek it.
 */
async function repack(scratch: string, file: Blob, { reader, extension }: Kind, tracks: string[]) {
  const sent = join(scratch, 'sent')
  const clip = join(scratch, `clip.${extension}`)
  await writeFile(sent, file.stream())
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
