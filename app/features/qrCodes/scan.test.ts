import { toast } from '@/kit/messages'
import { beforeEach, expect, it } from 'vitest'
import { ownerOfLink, shareLink } from './scan'

beforeEach(() => (toast.value = undefined))

it.each([
  [shareLink(123), '123'],
  ['123', '123'],
  ['https://a.cn/share.html?ucode=1&type=common&ucode=2', '2'],
  ['https://a.cn/share.html?ucode=%31&type=common', '%31'],
  ['https://a.cn/share.html?ucode=&type=common', ''],
  ['https://a.cn/share.html?type=common', undefined],
  ['common', undefined],
])('reads %s', (text, owner) => {
  expect(ownerOfLink(text)).toBe(owner)
  expect(toast.value?.text).toBe(owner === undefined ? '获取参数值失败!' : undefined)
})
