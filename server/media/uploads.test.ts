import { randomBytes } from 'node:crypto'
import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { createWorld } from '../world'
import { ffmpeg } from './ffmpeg'
import { arriving, bucket } from './folders'

const folder = mkdtempSync(join(tmpdir(), 'wenlo-clips-'))
const read = (name: string) => readFileSync(join(folder, name))
const picture = readFileSync('server/assets/avatar/1.jpg')

const film = 'server/assets/videos/sunset-sail.mp4'
const tune = 'server/assets/sounds/rain.m4a'
const place = 'location=+31.2304+121.4737/'

beforeAll(async () => {
  const make = (to: string, from: string, making: string) =>
    ffmpeg({ from, making: making.split(' '), to: join(folder, to), seconds: 60 })
  // As a browser records them: without a length in the header.
  await make('sound.webm', tune, '-t 5 -c:a libopus -live 1')
  await make('video.webm', film, `-t 2 -an -vf scale=90:-2 -c:v vp8 -metadata:s:v ${place} -live 1`)
  await make('sound.mp3', tune, '-t 5')
  await make('sound.aac', tune, '-t 5 -c copy')
  await make('video.mov', film, `-t 2 -c copy -metadata ${place}`)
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

it('keeps the photo of an identity card only as long as a record names it', async () => {
  const { data: place } = await createPhone().upload('uploadavatar', picture, { code: 'card' })
  expect(statSync(join(bucket, place)).mtimeMs).toBe(0)
})

it('takes a photo that a phone has added a film to', async () => {
  const film = Buffer.alloc(3000, '\xff\xda\x55', 'latin1')
  const { data } = await createPhone().upload('uploadimg', Buffer.concat([picture, film]))
  expect(data).toMatch(/\.jpg$/)
})

it('keeps a picture that moves as it is', async () => {
  const { upload, get } = createPhone()
  const shown = await get((await upload('uploadimg', moving)).data)
  expect(Buffer.from(await shown.arrayBuffer())).toEqual(moving)
})

it.each(['bmp', 'tiff'])('keeps a picture in %s as one that browsers show', async (format) => {
  // The encoder's own choice of codes fails with it.
  await ffmpeg({ from: 'server/assets/pictures/camp.jpg', making: [], to: join(folder, `picture.${format}`) })
  const { upload, get } = createPhone()
  const shown = await get((await upload('uploadimg', read(`picture.${format}`))).data)
  expect(shown.headers.get('content-type')).toBe('image/jpeg')
})

it.each(['webm', 'mp3', 'aac'])('keeps a sound in %s as one that every phone plays', async (format) => {
  const { upload, get } = createPhone()
  const { data } = await upload('upload', read(`sound.${format}`), { code: '1' })
  expect(data).toEqual({ fullurl: expect.stringMatching(/\/oss\/sound\/.*\.m4a$/), seconds: '00:00:05' })
  const heard = await get(data.fullurl)
  expect(heard.headers.get('content-type')).toBe('audio/mp4')
  expect(await heard.text()).toContain('mp4a')
})

it('codes no sound anew that every phone plays', async () => {
  const { upload, get } = createPhone()
  const sent = readFileSync(tune)
  const { data } = await upload('upload', sent, { code: '1' })
  const heard = Buffer.from(await (await get(data.fullurl)).arrayBuffer())
  expect(heard.includes(sent.subarray(20_000, 21_000))).toBe(true)
})

it('measures a video, makes its cover and serves it in parts', async () => {
  const { upload, get } = createPhone()
  const { data } = await upload('upload', read('video.webm'), { iwidth: '320', iheight: '240' })
  expect(data).toMatchObject({ seconds: '00:00:02', url: expect.stringMatching(/^video\/.*\.webm$/) })
  expect((await get(`/oss/${data.toppic_short}`)).headers.get('content-type')).toBe('image/jpeg')
  const part = await get(data.fullurl, { range: 'bytes=0-3' })
  expect([part.status, (await part.arrayBuffer()).byteLength]).toEqual([206, 4])
})

it.each(['video.webm', 'video.mov'])('tells nobody where %s was filmed', async (name) => {
  const { upload, get } = createPhone()
  expect(read(name).includes('+31.2304')).toBe(true)
  const { data } = await upload('upload', read(name), { code: '2' })
  expect(await (await get(data.fullurl)).text()).not.toContain('+31.2304')
})

/** A JPEG that claims to be 65,000 pixels wide and high. */
function huge() {
  const file = Buffer.from(picture)
  const size = file.indexOf('\xff\xc0\0\x11\x08', 0, 'latin1') + 5
  file.writeUInt16BE(65_000, size)
  file.writeUInt16BE(65_000, size + 2)
  return file
}

/** The data of a photo again and again, as if each time made it sharper. */
function endless() {
  const data = picture.indexOf('\xff\xda', 0, 'latin1')
  return Buffer.concat([picture.subarray(0, data), ...Array<Buffer>(200).fill(picture.subarray(data))])
}

it.each([
  ['a page as a picture', 'uploadimg', () => Buffer.from('<script>alert(1)</script>'), '请选择图片文件'],
  ['a picture of noise', 'uploadimg', () => noise(2000), '文件已损坏或格式不受支持'],
  [
    'a moving picture of noise',
    'uploadimg',
    () => noise(2000, moving.subarray(0, 60)),
    '文件已损坏或格式不受支持',
  ],
  [
    'half a moving picture',
    'uploadimg',
    () => moving.subarray(0, moving.length / 2),
    '文件已损坏或格式不受支持',
  ],
  ['half the head of a photo', 'uploadimg', () => picture.subarray(0, 100), '文件已损坏或格式不受支持'],
  ['a picture larger than any screen', 'uploadimg', huge, '文件已损坏或格式不受支持'],
  ['a photo that takes minutes to draw', 'uploadimg', endless, '文件已损坏或格式不受支持'],
  ['a picture without an end', 'uploadimg', () => noise(11 * 2 ** 20), '文件不能超过10M'],
  [
    'a photo in HEIC',
    'uploadimg',
    () => Buffer.from('\0\0\0\x18ftypheic'),
    '暂不支持HEIC格式，请换成JPG或PNG图片',
  ],
  ['a playlist as a video', 'upload', () => Buffer.from('#EXTM3U\nfile:///etc/passwd'), '请选择视频文件'],
  ['a sound as a video', 'upload', () => read('sound.webm'), '文件已损坏或格式不受支持'],
  ['a broken video', 'upload', () => read('video.webm').subarray(0, 60), '文件已损坏或格式不受支持'],
])('refuses %s and leaves nothing of it', async (_, path, content, msg) => {
  const { upload } = createPhone()
  const answer = await upload(path, new Uint8Array(content()), { code: '2' })
  expect(answer).toEqual({ status: 422, code: 0, msg, data: null })
  // Other tests upload at the same time.
  await vi.waitFor(() => expect(readdirSync(arriving)).toEqual([]))
})

it.each(['', `; boundary=${'x'.repeat(300)}`])(
  'refuses a form whose parts nothing tells apart%s',
  async (end) => {
    const world = createWorld()
    const response = await world.app.request('/api/common/uploadimg', {
      method: 'POST',
      headers: { token: world.as(world.person()).token, 'content-type': `multipart/form-data${end}` },
      body: '--x',
    })
    expect([response.status, await response.json()]).toEqual([
      422,
      { code: 0, msg: '请选择文件', data: null },
    ])
  },
)

it('tells phones by the status that a file may go through later', async () => {
  const { upload } = createPhone()
  const answers = []
  for (let times = 0; times < 25; times++)
    answers.push(await upload('upload', new Uint8Array(), { code: '1' }))
  expect(answers[0]).toMatchObject({ status: 422 })
  expect(answers.at(-1)).toMatchObject({ status: 429, msg: expect.stringContaining('操作太频繁') })
})

it('takes no file without a session', async () => {
  const response = await createWorld().app.request('/api/common/uploadimg', { method: 'POST' })
  expect(response.status).toBe(401)
})
