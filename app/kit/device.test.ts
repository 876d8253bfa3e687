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
  desk.mobile = '13912345678'
  tellWindows()

  for (const device of [phone, desk, useDevice('T')])
    expect(device).toMatchObject({ mobile: '13912345678', permissions: ['android.permission.CAMERA'] })
})

test('each phone has a number of its own, also one that was stored without', () => {
  localStorage.setItem('wenlo/A1/device', JSON.stringify({ sim: '' }))
  localStorage.setItem('wenlo/A3/device', JSON.stringify({ sim: '13700000001' }))
  const numbers = ['A', 'A1', 'A2', 'A3'].map((name) => useDevice(name).mobile)
  expect(new Set(numbers).size).toBe(4)
  expect(numbers[3]).toBe('13700000001')
  for (const number of numbers) expect(number).toMatch(/^1[3-9]\d{9}$/)
})
