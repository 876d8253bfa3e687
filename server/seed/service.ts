import type { Work } from '../database'
import { createUser, SERVICE } from '../rules/account/accounts'
import { password_hash } from './people'

export function seedService(work: Work) {
  createUser(work, {
    waste_id: SERVICE,
    username: 'kefu',
    password_hash,
    nickname: 'Wenlo客服',
    avatar: 'avatar/kefu.png',
    bio: '有什么可以帮你？',
    recommend_first_login: 1,
  })
}
