/*
 * Gives the sample users a shared past by going over each ordered pair of them and rolling
 * `happens` on their ids. There is no randomness, so the same ids lead to the same follows,
 * visits, gifts and likes. Users, gifts and posts are read once at the start, so they must already
 * be in the tables. `lookedAt` is separate: it returns a timeline entry that marks older notices
 * and gifts as seen when it runs.
 */
import { eq, lt } from 'drizzle-orm'
import { Mark } from '#contract/marks'
import type { Work } from '../database'
import { follow } from '../rules/people/follows'
import { giftScenes } from '../rules/gifts'
import { articles } from '../tables/posts'
import { gift_records, gifts } from '../tables/gifts'
import { marks } from '../tables/marks'
import { notices } from '../tables/notices'
import { users } from '../tables/users'
import { visits } from '../tables/visits'
import type { Happening } from './past'

/** The same on every first run: true for about `share` of all pairs. */
const happens = (one: number, other: number, share: number) =>
  (Math.imul(one * 31 + other, 2654435761) >>> 8) % 100 < share * 100

/** What people of the sample world have done to one another: follows, visits, likes and gifts. */
export function seedCompany(work: Work) {
  const { db, now } = work
  const people = db.select().from(users).all()
  const presents = db.select().from(gifts).where(eq(gifts.classify, 1)).all()
  const posts = db.select().from(articles).where(eq(articles.is_all, 1)).all()
  for (const { id } of people) decorate(id, db.select().from(articles).where(eq(articles.user_id, id)).all())

  // Times here are in seconds, and a day has 86,400 of them.
  const days = (count: number) => now - count * 86_400

  for (const person of people) {
    const { id } = person
    for (const other of people) {
      if (other.id === id) continue
      // Between 0 and 29 days back, the same in both directions: ids 3 and 14 give 42 % 30 = 12
      // days.
      const since = days((id * other.id) % 30)
      // Follow gets a copy of `work` with an earlier `now`, so the rule runs as if on that day.
      if (happens(id, other.id, 0.25)) follow({ ...work, now: since }, person, other)
      // The visitor's id comes first here, as the follower's does above. The larger share contains
      // the smaller one, so a pair that passes the test for a follow also passes this one.
      if (happens(other.id, id, 0.55))
        db.insert(visits).values({ user_id: id, visitor_id: other.id, visited_at: since }).run()
      // The same roll as for the follow with a smaller share, so gifts come from people whom the
      // receiver follows. An empty gift list would make the index NaN and the call throw.
      if (happens(id, other.id, 0.1)) give(other.id, id, presents[(id + other.id) % presents.length]!, since)
    }
    for (const post of posts)
      if (post.user_id !== id && happens(post.id, id, 0.3))
        db.insert(marks)
          .values({ user_id: id, classify: Mark.likePost, target_id: post.id, created_at: post.createtime })
          .run()
  }

  function give(
    giver_id: number,
    receiver_id: number,
    { gift_id, price }: typeof gifts.$inferSelect,
    created_at: number,
  ) {
    // One to three pieces: giver 5 sends 5 % 3 + 1 = 3, and at a price of 100 the total is 300.
    const number = (giver_id % 3) + 1
    const place = { scene: giftScenes.profile, scene_id: '' }
    db.insert(gift_records)
      .values({ giver_id, receiver_id, gift_id, number, total: price * number, ...place, created_at })
      .run()
  }

  /** Whoever posts pictures has an album of them, and has also chosen a background. */
  function decorate(id: number, works: (typeof articles.$inferSelect)[]) {
    // Only images count; somebody without any keeps the profile as it was.
    const pictures = works.flatMap(({ pic }) => pic).filter(({ type }) => type === 'img')
    if (!pictures.length) return
    const album = pictures.map(({ value }) => ({ image: value, title: '', desc: '', tags: [] }))
    db.update(users)
      .set({ atlas: JSON.stringify(album), personal_center_bj: `backgrounds/${(id % 7) + 1}.jpg` })
      .where(eq(users.id, id))
      .run()
  }
}

/** Until three days ago, everybody has looked at what they got. */
export const lookedAt = (): Happening[] => [
  {
    minutes: 3 * 24 * 60,
    happen({ db, now }) {
      // Strictly before `now`, so whatever is stamped at this moment or later stays unseen.
      db.update(notices).set({ click_num: 1 }).where(lt(notices.createtime, now)).run()
      db.update(gift_records).set({ viewed: true }).where(lt(gift_records.created_at, now)).run()
    },
  },
]
