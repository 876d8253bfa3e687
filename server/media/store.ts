import { randomUUID } from 'node:crypto'
import { copyFile, mkdir, readFile, writeFile } from 'node:fs/promises'
import { extname, join } from 'node:path'
import { Refusal } from '../answer'
import { ffmpeg, type Task } from './ffmpeg'
import { bucket } from './folders'
import { heicKinds, type Kind, kindOf, pictureKinds, soundKinds, videoKinds } from './kinds'

// A file that has arrived lies as `sent` in a folder of its own. It is worked on there, so that nothing half done ever
// lies in the bucket.

/** The program hangs or breaks over the codes that it would choose for many a JPEG by itself. */
export const onePicture = '-frames:v 1 -huffman default'.split(' ')

/** A photo that shows little by little comes in some ten scans. */
const MOST_SCANS = 100
/** How each begins. The film that some phones add behind a photo has the first two of these bytes again and again. */
const SCAN = Buffer.from([0xff, 0xda, 0])

/** A small file has room for thousands of scans. Each takes a moment, so that phones would draw it for minutes. */
async function hasManyScans(photo: string) {
  const file = await readFile(photo)
  let scans = 0
  for (let at = file.indexOf(SCAN); at >= 0 && scans <= MOST_SCANS; at = file.indexOf(SCAN, at + 2)) scans++
  return scans > MOST_SCANS
}

/** Keeps a picture in a folder of the bucket and answers its path there. */
export async function storePicture(scratch: string, name: string, folder = 'picture') {
  const sent = join(scratch, 'sent')
  if (await kindOf(sent, heicKinds)) throw new Refusal('暂不支持HEIC格式，请换成JPG或PNG图片')
  const { extension, reader, isForeign, isMoving } = await expectKind(sent, pictureKinds, '请选择图片文件')
  if (extension === 'jpg' && (await hasManyScans(sent))) throw broken()
  const from = isMoving ? await firstPicture(sent, join(scratch, 'first.webp')) : sent
  const picture = join(scratch, `picture.${isForeign ? 'jpg' : extension}`)
  const report = await convert({
    from,
    reading: ['-f', reader],
    making: [...onePicture, '-q:v', '2'],
    ...(isForeign ? { to: picture } : { copy: { from: sent, to: picture } }),
  })
  // What doesn't decode would be a hole in every page that shows it.
  if (!/frame= *1\b/.test(report)) throw broken()
  return keep(folder, picture, name)
}

/** Makes the first picture of a moving WebP a file of its own. */
async function firstPicture(sent: string, first: string) {
  const file = await readFile(sent)
  // Of one that was cut off browsers show nothing.
  if (file.length < 8 + file.readUInt32LE(4)) throw broken()
  // Behind the name of a frame, 20 bytes tell its size, place and time.
  const picture = file.subarray(file.indexOf('ANMF') + 24)
  const head = Buffer.from('RIFF    WEBP')
  head.writeUInt32LE(picture.length + 4, 4)
  await writeFile(first, [head, picture])
  return first
}

/** What phones of all makes play, coded as their own recorders do. */
const asAac = '-c:a aac -ac 1 -ar 44100 -b:a 192k'.split(' ')
/** Fails with anything but AAC. */
const whatIsAac = '-c copy -bsf:a aac_adtstoasc'.split(' ')

export async function storeSound(scratch: string) {
  const from = join(scratch, 'sent')
  const { reader } = await expectKind(from, soundKinds, '请选择音频文件')
  const to = join(scratch, 'clip.m4a')
  const pack = (coding: string[]) => ({
    from,
    reading: ['-f', reader],
    making: ['-map', '0:a:0', ...coding, ...packed],
    to,
  })
  const mayBeAac = ['mov', 'aac'].includes(reader)
  const report = (mayBeAac && (await ffmpeg(pack(whatIsAac)))) || (await convert(pack(asAac)))
  return { path: await keep('sound', to), seconds: lastTime(report) }
}

export async function storeVideo(scratch: string) {
  const from = join(scratch, 'sent')
  const { reader, extension } = await expectKind(from, videoKinds, '请选择视频文件')
  const clip = join(scratch, `clip.${extension}`)
  const tracks = ['-map', '0:v:0', '-map', '0:a:0?', '-c', 'copy', '-strict', 'experimental']
  const report = await convert({ from, reading: ['-f', reader], making: [...tracks, ...packed], to: clip })
  const seconds = lastTime(report)
  const cover = await drawCover(clip, join(scratch, 'cover.jpg'))
  return { path: await keep('video', clip), cover: await keep('cover', cover), seconds }
}

/**
 * Of the first frames the most typical one: the very first is often black. All of them are held in memory, so they
 * are scaled before. Where this takes too long, as with a film in 8K, the first one has to do.
 */
async function drawCover(from: string, to: string) {
  const size = `scale='min(720,iw)':-2`
  const typical = { from, making: ['-vf', `${size},thumbnail=50`, ...onePicture], to, seconds: 5 }
  const first = { from, making: ['-vf', size, ...onePicture], to, seconds: 10 }
  if (!(await ffmpeg(typical))) await convert(first)
  return to
}

async function expectKind(file: string, kinds: Kind[], refusal: string) {
  const kind = await kindOf(file, kinds)
  if (!kind) throw new Refusal(refusal)
  return kind
}

/** Keeps a finished file under a name of the server's own: no name from outside ever reaches the disk. */
async function keep(folder: string, file: string, name: string = randomUUID()) {
  const path = `${folder}/${name}${extname(file)}`
  await mkdir(join(bucket, folder), { recursive: true })
  await copyFile(file, join(bucket, path))
  return path
}

/**
 * Without the place of recording, and with the length that browsers leave out of what they record, so that players can
 * show and seek it.
 */
const packed = '-map_metadata:g -1 -map_metadata:s -1 -movflags +faststart'.split(' ')

const broken = () => new Refusal('文件已损坏或格式不受支持')

async function convert(task: Task) {
  const report = await ffmpeg(task)
  if (!report) throw broken()
  return report
}

/** The time that the report ends with, as "00:00:05"; at least a second. */
function lastTime(report: string) {
  const [, hours, minutes, seconds] = /time=(\d+):(\d+):(\d+\.\d+)/.exec(report) ?? []
  if (!hours) throw broken()
  const length = Math.max(1, Math.round(Number(hours) * 3600 + Number(minutes) * 60 + Number(seconds)))
  return new Date(length * 1000).toISOString().slice(11, 19)
}
