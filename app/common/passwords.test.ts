import { toast } from '@/kit/messages'
import { beforeEach, expect, test } from 'vitest'
import { VerifyPassword } from './passwords'

beforeEach(() => {
  toast.value = undefined
})

test.each([
  ['abc123', undefined],
  ['123456', '密码不能全是数字'],
  ['abcdef', '密码过于简单'],
  ['abc12!', '密码过于简单'],
  [`a1${'b'.repeat(15)}`, '密码过于简单'],
])('of the password %s the user learns: %s', (password, refusal) => {
  expect(VerifyPassword(password)).toBe(!refusal)
  expect(toast.value?.text).toBe(refusal)
})
