import { type Database, transact, type Work } from '../database'
import { countOf } from '../queries'
import { users } from '../tables/users'
import { seedArticles } from './articles'
import { seedCompany } from './company'
import { seedGames } from './games'
import { seedGifts } from './gifts'
import { seedMatchmaking } from './matchmaking'
import { seedMentors } from './mentors'
import { payments } from './money'
import { mentorOrders } from './orders'
import { relive } from './past'
import { seedPeople } from './people'
import { seedService } from './service'
import { talkedAbout } from './talks'

/** The small world of a first run, in the order in which its parts need one another. */
const parts: ((work: Work) => void)[] = [
  seedPeople,
  seedMatchmaking,
  seedArticles,
  seedGames,
  seedMentors,
  seedGifts,
  seedCompany,
  seedService,
]

/** What people have done there since. */
const past = [talkedAbout, payments, mentorOrders]

/** Fills an empty database. */
export function seed(db: Database) {
  if (countOf(db, users)) return
  transact(db, (work) => {
    for (const fill of parts) fill(work)
    relive(
      work,
      past.flatMap((tell) => tell(work.db)),
    )
  })
}
