import { expect, test } from 'vitest'
import { useDevice } from './device'

/** The browser tells a window what another one has stored. */
const tellWindows = () =>
  window.dispatchEvent(new StorageEvent('storage', { key: 'wenlo/T/device', storageArea: localStorage }))

test('the phone and the desk change the same device at once', () => {
  const phone = useDevice('T')
  const desk = useDevice('T')
  expect(desk.device_id).toBe(phone.device_id)

  phone.permissions.push('android.permission.CAMERA')
  desk.sim = '13912345678'
  tellWindows()

  for (const device of [phone, desk, useDevice('T')])
    expect(device).toMatchObject({ sim: '13912345678', permissions: ['android.permission.CAMERA'] })
})
