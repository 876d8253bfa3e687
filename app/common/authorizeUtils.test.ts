import { device } from '@/kit/device'
import { question } from '@/kit/messages'
import { beforeEach, expect, test } from 'vitest'
import { showAuthTipModal } from './authorizeUtils'

const microphone = 'android.permission.RECORD_AUDIO'
const scan = 'android.permission.CAMERAROLL'

beforeEach(() => {
  device.system = 'android'
  device.permissions = [microphone]
})

test('only what Android has not granted is explained, a scan every time', async () => {
  expect(await showAuthTipModal(microphone)).toBe(true)
  for (const choice of [0, 1]) {
    const agreed = showAuthTipModal(scan)
    expect(question.value?.title).toBe('相机扫码权限说明')
    question.value?.answer(choice)
    expect(await agreed).toBe(choice === 1)
  }
  device.system = 'ios'
  expect(await showAuthTipModal(scan)).toBe(true)
})
