import type { Work } from '../database'
import { createUser } from '../rules/accounts'
import { hashPassword } from '../rules/passwords'
import { samplePassword } from './people'

/** The account that customers chat with. The app's settings name its number. */
export function seedService({ db, now }: Work) {
  createUser(db, now, {
    waste_id: 100_000,
    username: 'kefu',
    password_hash: hashPassword(samplePassword),
    nickname: 'Wenlo客服',
    avatar: 'avatar/kefu.png',
    bio: '有什么可以帮您？',
    recommend_first_login: 1,
  })
}
