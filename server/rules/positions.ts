import type { Work } from '../database'
import { positions } from '../tables/positions'
import type { User } from '../tables/users'

type Place = Pick<typeof positions.$inferInsert, 'address' | 'longitude' | 'latitude'>

export function rememberPosition({ db, now }: Work, user: User, place: Place) {
  const position = { ...place, user_id: user.id, updated_at: now }
  db.insert(positions).values(position).onConflictDoUpdate({ target: positions.user_id, set: position }).run()
}
