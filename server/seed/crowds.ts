import type { Database, Work } from '../database'
import { createCrowd, inviteToCrowd, joinCrowd } from '../rules/crowds'
import type { Crowd } from '../tables/crowds'
import type { Happening } from './past'
import { peopleByName } from './people'
import { rowsOf } from './table'

/** Opened so many `minutes` ago by the first of the members, who has `invited` one more since. */
const groups = rowsOf('name minutes logo labels describe members invited since')`
  周六看银河 | 9000 | northern-lights | 徒步 露营 | 每逢没有月亮的周六，一起去山里看星星。不追求装备，带够衣服就行。 | beichen shanfeng yifan muqing muzi xiaoman aqi haoran laowu | azhou | 2765
`

export function crowds(db: Database): Happening[] {
  const people = peopleByName(db)
  return groups.flatMap(({ name, minutes, logo, labels, describe, members, invited, since }) => {
    const [creator, ...others] = members.split(' ').map((username) => people.get(username)!)
    let crowd: Crowd

    function open(work: Work) {
      crowd = createCrowd(work, creator!, {
        crowd_name: name,
        crowd_logo: `pictures/${logo}.jpg`,
        crowd_labels: JSON.stringify(labels.split(' ').map((title) => ({ title }))),
        crowd_describe: describe,
      })
    }
    const join = others.map((user, place) => ({
      minutes: Number(minutes) - 60 * (place + 1),
      happen: (work: Work) => joinCrowd(work, user, crowd),
    }))
    const invite = (work: Work) => inviteToCrowd(work, creator!, crowd, people.get(invited)!)
    return [{ minutes: Number(minutes), happen: open }, ...join, { minutes: Number(since), happen: invite }]
  })
}
