import type { Work } from '../database'
import { match_three } from '../tables/matchThree'
import { peopleByName } from './people'

/** The best scores of those who play, from the best one on. */
const ranking =
  'kaikai 386, guoguo 352, zhizhi 341, dalei 318, haoran 305, anan 297, yuanyuan 288, miantuan 264, aqi 251, tangtang 243, ' +
  'linxiaoxi 236, dapeng 219, xiayu 207, beichen 188, nannan 176, xiaoman 163, chenmo 151, muzi 128, jiangnan 104, laowu 57'

export function seedMatchThree({ db, now }: Work) {
  const people = peopleByName(db)
  const players = ranking.split(', ').flatMap((line, i) => {
    const [username, score] = line.split(' ')
    const player = people.get(username!)
    return player ? { user_id: player.id, score: Number(score), scored_at: now - i * 50_000 } : []
  })
  // An older database may have other people.
  if (players.length) db.insert(match_three).values(players).run()
}
