import { isBlank } from './titles'

/** What keeps a text from being a nickname. */
export function nicknameRefusal(name: string) {
  if (isBlank(name)) return '昵称不能为空!'
  // In UTF-16 units: most emoji count twice.
  if (name.length > 10) return '昵称超出限制长度!'
}
