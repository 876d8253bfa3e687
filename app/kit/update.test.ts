import { expect, test } from 'vitest'
import { device } from './device'
import { install, isNewer } from './update'

test.each([
  ['1.5.0', '1.4.10', true],
  ['1.4.10', '1.4.9', true],
  ['1.5', '1.5.0', false],
  ['1.5.0', '1.5', false],
  ['1.4.7', '1.4.10', false],
  ['2', '1.9.9', true],
])('%s is newer than %s: %s', (version, than, newer) => expect(isNewer(version, than)).toBe(newer))

test('installs only a newer package that is what it should be', async () => {
  const digestOf = async (file: Uint8Array<ArrayBuffer>) =>
    Buffer.from(await crypto.subtle.digest('SHA-256', file)).toString('hex')
  const [older, newer] = ['1.4.6', '1.4.10'].map((version) =>
    new TextEncoder().encode(JSON.stringify({ version })),
  ) as [Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>]

  device.app_version = '1.4.9'
  await expect(install(newer, await digestOf(older))).rejects.toThrow('校验')
  await expect(install(older, await digestOf(older))).rejects.toThrow('不高于')
  expect(device.app_version).toBe('1.4.9')
  await install(newer, await digestOf(newer))
  expect(device.app_version).toBe('1.4.10')
})
