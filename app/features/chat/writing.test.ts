import { expect, it } from 'vitest'
import { bodyOf, draftLetter } from './writing'

it('keeps no secrets of its writer with a letter', () => {
  const user = { waste_id: 1, nickname: '小美', avatar: 'avatar/1.jpg', token: 'secret' }
  const letter = draftLetter(bodyOf({ text: '你好' }), user)
  expect(letter.initiate_user.nickname).toBe('小美')
  expect(JSON.stringify(letter)).not.toContain('secret')
})
