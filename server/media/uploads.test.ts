import { randomBytes } from 'node:crypto'
import { mkdtempSync, readFileSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { createWorld } from '../world'
import { ffmpeg } from './ffmpeg'

const folder = mkdtempSync(join(tmpdir(), 'wenlo-clips-'))
const read = (name: string) => readFileSync(join(folder, name))
const picture = readFileSync('server/assets/avatar/1.jpg')

// As a browser records them: without a length in the header.
beforeAll(async () => {
  const sound = ['-f', 'lavfi', '-i', 'sine=duration=5']
  const video = ['-f', 'lavfi', '-i', 'testsrc=duration=2:size=320x240:rate=10']
  await ffmpeg(...sound, '-f', 'webm', '-live', '1', join(folder, 'sound'))
  await ffmpeg(...video, '-c:v', 'vp8', '-f', 'webm', '-live', '1', join(folder, 'video'))
  await ffmpeg(...sound, '-f', 'mp3', join(folder, 'mp3'))
})
afterAll(() => rmSync(folder, { recursive: true }))

const moving = readFileSync('server/assets/play/gifs/cool.webp')
const noise = (length: number, head = Buffer.from('\x89PNG\r\n\x1a\n', 'latin1')) =>
  Buffer.concat([head, randomBytes(length)])

function createPhone() {
  const world = createWorld()
  const { token } = world.as(world.person())
  return {
    async upload(path: string, content: Uint8Array<ArrayBuffer>, fields: Record<string, string> = {}) {
      const body = new FormData()
      for (const [name, value] of Object.entries(fields)) body.set(name, value)
      body.set('file', new File([content], '../../evil.html', { type: 'text/html' }))
      const request = { method: 'POST', headers: { token }, body }
      const response = await world.app.request(`http://192.168.1.5:8080/api/common/${path}`, request)
      return { status: response.status, ...(await response.json()) }
    },
    get: (address: string, headers = {}) => world.app.request(address, { headers }),
  }
}

it('answers a full address for a picture and a path for an avatar', async () => {
  const { upload, get } = createPhone()
  const { data: address } = await upload('uploadimg', picture)
  const { data: path } = await upload('uploadavatar', picture)
  expect(address).toMatch(/^http:\/\/192\.168\.1\.5:8080\/oss\/picture\/[\w-]+\.jpg$/)
  expect(path).toMatch(/^picture\/[\w-]+\.jpg$/)

  const shown = await get(address)
  expect(Buffer.from(await shown.arrayBuffer())).toEqual(picture)
  expect(shown.headers.get('content-type')).toBe('image/jpeg')
  expect(shown.headers.get('x-content-type-options')).toBe('nosniff')
})

it('keeps a picture that moves as it is', async () => {
  const { upload, get } = createPhone()
  const shown = await get((await upload('uploadimg', moving)).data)
  expect(Buffer.from(await shown.arrayBuffer())).toEqual(moving)
})

it.each(['bmp', 'tiff'])('keeps a picture in %s as one that browsers show', async (format) => {
  await ffmpeg('-i', 'server/assets/avatar/1.jpg', join(folder, `picture.${format}`))
  const { upload, get } = createPhone()
  const shown = await get((await upload('uploadimg', read(`picture.${format}`))).data)
  expect(shown.headers.get('content-type')).toBe('image/jpeg')
})

it.each([
  ['webm', 'sound'],
  ['mp3', 'mp3'],
])('measures a sound in %s', async (extension, name) => {
  const { data } = await createPhone().upload('upload', read(name), { code: '1' })
  expect(data).toEqual({
    fullurl: expect.stringMatching(`/oss/sound/.*\\.${extension}$`),
    seconds: '00:00:05',
  })
})

it('measures a video, makes its cover and serves it in parts', async () => {
  const { upload, get } = createPhone()
  const { data } = await upload('upload', read('video'), { iwidth: '320', iheight: '240' })
  expect(data).toMatchObject({ seconds: '00:00:02', url: expect.stringMatching(/^video\/.*\.webm$/) })
  expect((await get(`/oss/${data.toppic_short}`)).headers.get('content-type')).toBe('image/jpeg')
  const part = await get(data.fullurl, { range: 'bytes=0-3' })
  expect([part.status, (await part.arrayBuffer()).byteLength]).toEqual([206, 4])
})

it.each([
  ['a page as a picture', 'uploadimg', () => Buffer.from('<script>alert(1)</script>'), '请选择图片文件'],
  ['a picture of noise', 'uploadimg', () => noise(2000), '文件已损坏或格式不受支持'],
  [
    'a moving picture of noise',
    'uploadimg',
    () => noise(2000, moving.subarray(0, 60)),
    '文件已损坏或格式不受支持',
  ],
  ['a picture without an end', 'uploadimg', () => noise(11 * 2 ** 20), '文件不能超过10M'],
  [
    'a photo in HEIC',
    'uploadimg',
    () => Buffer.from('\0\0\0\x18ftypheic'),
    '暂不支持HEIC格式，请换成JPG或PNG图片',
  ],
  ['a playlist as a video', 'upload', () => Buffer.from('#EXTM3U\nfile:///etc/passwd'), '请选择视频文件'],
  ['a sound as a video', 'upload', () => read('sound'), '文件已损坏或格式不受支持'],
  ['a broken video', 'upload', () => read('video').subarray(0, 60), '文件已损坏或格式不受支持'],
])('refuses %s', async (_, path, content, msg) => {
  const answer = await createPhone().upload(path, new Uint8Array(content()), { code: '2' })
  expect(answer).toEqual({ status: 422, code: 0, msg, data: null })
})

it('takes no file without a session', async () => {
  const response = await createWorld().app.request('/api/common/uploadimg', { method: 'POST' })
  expect(response.status).toBe(401)
})
