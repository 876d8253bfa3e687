import type { SQLiteTable } from 'drizzle-orm/sqlite-core'
import { machineTime } from '../clock'
import { type Database, transact, type Work } from '../database'
import { writeFact } from '../facts'
import { countOf } from '../queries'
import { comments } from '../tables/comments'
import { game_values, games } from '../tables/games'
import { gifts } from '../tables/gifts'
import { interests } from '../tables/interests'
import { map_messages } from '../tables/mapTalk'
import { rating_tags } from '../tables/mentors'
import { match_three } from '../tables/matchThree'
import { moods } from '../tables/moods'
import { rooms } from '../tables/rooms'
import { shop_orders } from '../tables/shop'
import { songs } from '../tables/songs'
import { tasks } from '../tables/taskMarket'
import { users } from '../tables/users'
import { videos } from '../tables/videos'
import { wishes } from '../tables/wishes'
import { seedPosts } from './posts'
import { seedComments } from './comments'
import { lookedAt, seedCompany } from './company'
import { crowds } from './groups'
import { dealings } from './dealings'
import { seedGameCards, seedGames, seedGameValues } from './games'
import { seedGifts } from './gifts'
import { seedInterests } from './interests'
import { seedMapTalk } from './mapTalk'
import { seedMatchmaking } from './matchmaking'
import { seedMatchThree } from './matchThree'
import { seedMentors, seedRatingTags } from './mentors'
import { payments } from './money'
import { seedMoods } from './moods'
import { mentorOrders } from './orders'
import { sharedPackets } from './packets'
import { relive } from './past'
import { seedPeople } from './people'
import { roomLife } from './roomGifts'
import { seedRooms } from './rooms'
import { seedService } from './service'
import { seedSongs, songWishes } from './songs'
import { seedShopping } from './shop'
import { signIns } from './stars'
import { talkedAbout } from './talks'
import { seedTaskMarket, taskMoney } from './taskMarket'
import { seedVideos } from './videos'
import { seedWishes } from './wishes'

/**
 * What the service offers to everybody, and the table that holds it. A table that is empty gets filled at each start, so
 * that a database of an earlier release also has what is new. These need none of the people below.
 */
const catalogues: [SQLiteTable, (work: Work) => void][] = [
  [games, seedGames],
  [game_values, seedGameValues],
  [rating_tags, seedRatingTags],
  [gifts, seedGifts],
  [interests, seedInterests],
  [moods, seedMoods],
  [songs, seedSongs],
]

/** The small world of a first run, in the order in which its parts need one another. */
const parts: ((work: Work) => void)[] = [
  seedPeople,
  seedMatchmaking,
  seedPosts,
  seedGameCards,
  seedMentors,
  seedCompany,
  seedService,
]

/** What has come to that world later. A database of an earlier release gets it, too, when the table is empty. */
const additions: typeof catalogues = [
  [rooms, seedRooms],
  [videos, seedVideos],
  [comments, seedComments],
  [match_three, seedMatchThree],
  [shop_orders, seedShopping],
  [map_messages, seedMapTalk],
  [wishes, seedWishes],
  [tasks, seedTaskMarket],
]

/** What people have done there since. */
const past = [
  talkedAbout,
  crowds,
  payments,
  dealings,
  mentorOrders,
  sharedPackets,
  signIns,
  roomLife,
  songWishes,
  lookedAt,
  taskMoney,
]

/** Fills the catalogues, and an empty database with people. */
export function seed(db: Database) {
  transact(db, (work) => {
    const fillEmpty = (tables: typeof catalogues) => {
      for (const [table, fill] of tables) if (!countOf(db, table)) fill(work)
    }
    fillEmpty(catalogues)
    const isNew = !countOf(db, users)
    if (isNew) {
      for (const fill of parts) fill(work)
      writeFact(db, 'kept_up_at', machineTime())
    }
    fillEmpty(additions)
    relive(
      work,
      // Tasks that have just been added are paid for, too.
      (isNew ? past : [taskMoney]).flatMap((tell) => tell(work.db)),
    )
  })
}
