import { existsSync } from 'node:fs'
import { eq } from 'drizzle-orm'
import { expect, it } from 'vitest'
import { countOf } from '../queries'
import { articles } from '../tables/posts'
import { game_values, games } from '../tables/games'
import { holds, ledger } from '../tables/ledger'
import { rating_tags } from '../tables/mentors'
import { users } from '../tables/users'
import { videos } from '../tables/videos'
import { createWorld } from '../world'
import { seed } from './seed'

it('fills the sample world with media that are there', () => {
  const { db } = createWorld()
  seed(db)
  const people = db.select().from(users).all()
  const posts = db.select().from(articles).all()
  const clips = db.select().from(videos).all()
  const voices = people.flatMap(({ sound_video }) => (sound_video ? JSON.parse(sound_video).value : []))
  const files = [
    ...people.flatMap(({ avatar, personal_center_bj }) => [avatar, personal_center_bj]),
    ...posts.flatMap(({ pic }) => pic.flatMap(({ value, toppic }) => [value, toppic])),
    ...clips.flatMap(({ video_url, video_image_url }) => [video_url, video_image_url]),
    ...voices,
  ]
  const missing = files.filter((file) => file && !existsSync(new URL(`../assets/${file}`, import.meta.url)))
  expect(missing).toEqual([])
  expect(people.length).toBeGreaterThan(20)
})

it('pays for all that its tasks may still cost', () => {
  const { db } = createWorld()
  seed(db)
  const held = db.select().from(holds).where(eq(holds.reason, 'task')).all()
  expect(held.length).toBeGreaterThan(30)
  for (const { subject, left, user_id } of held) {
    const [paid] = db.select().from(ledger).where(eq(ledger.subject, subject)).all()
    expect(paid).toMatchObject({ user_id, before: paid!.after + left })
  }
})

it('adds what an earlier release did not offer yet', () => {
  const { db } = createWorld()
  seed(db)
  const people = countOf(db, users)
  const offers = () => [
    countOf(db, game_values),
    countOf(db, rating_tags),
    db.select({ columns: games.use_column }).from(games).all(),
  ]
  const known = offers()
  for (const table of [rating_tags, game_values]) db.delete(table).run()
  db.update(games).set({ use_column: [] }).run()
  seed(db)
  expect(offers()).toEqual(known)
  expect(countOf(db, users)).toBe(people)
})
