import { cpSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, it, vi } from 'vitest'
import { files } from './files'

const folder = mkdtempSync(join(tmpdir(), 'wenlo-files-'))
const bucket = join(folder, 'oss')
const app = files(bucket)
afterAll(() => rmSync(folder, { recursive: true }))

const sizeOf = async (address: string) => (await (await app.request(address)).arrayBuffer()).byteLength

it('sends a photo at once, and a small copy of it as soon as there is one', async () => {
  cpSync('server/assets/pictures/my-cat.jpg', join(bucket, 'picture/cat.jpg'))
  const whole = await sizeOf('/oss/picture/cat.jpg')
  const first = await app.request('/oss/picture/cat.jpg?small')
  expect(first.headers.get('cache-control')).toBe('no-cache')
  expect((await first.arrayBuffer()).byteLength).toBe(whole)
  await vi.waitFor(async () => expect(await sizeOf('/oss/picture/cat.jpg?small')).toBeLessThan(whole * 0.8))
  expect(await sizeOf('/oss/picture/cat.jpg')).toBe(whole)
})

it('finds nothing outside of its folders', async () => {
  for (const path of ['/oss/none.jpg', '/oss/..%2f..%2fcat.jpg', '/assets/%2e%2e/files.jpg'])
    expect((await app.request(`${path}?small`)).status).toBe(404)
})
