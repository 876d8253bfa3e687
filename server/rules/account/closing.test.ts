import { isDeepStrictEqual } from 'node:util'
import { eq, getTableColumns, getTableName, sql } from 'drizzle-orm'
import { expect, it } from 'vitest'
import { Commented } from '#contract/comment'
import { openDatabase, transact } from '../../database'
import { articles } from '../../tables/posts'
import { comments } from '../../tables/comments'
import { notices } from '../../tables/notices'
import { type User, users } from '../../tables/users'
import { visits } from '../../tables/visits'
import { createWorld } from '../../world'
import { closeAccount, forgotten } from './closing'

/** What names a user and outlives the account, by the reason. */
const kept = {
  'others have it too, from somebody without a name': `
    calls.callee_id calls.caller_id comment_likes.user_id comments.user_id letters.accept_id letters.initiate_id
    marks.user_id members.user_id notices.by_id rating_tags.add_user_id topics.user_id users.referrer_id`,
  'tells where money went': `
    gift_records.giver_id gift_records.receiver_id holds.other_id holds.user_id ledger.other_id ledger.user_id
    mentor_orders.buyer_id mentor_orders.mentor_id order_workers.user_id rebate_payouts.user_id recharges.receiver_id
    recharges.user_id red_packet_claims.user_id red_packets.creator_id reward_tasks.user_id room_stays.user_id
    shop_orders.user_id song_orders.user_id taken_tasks.user_id task_earnings.user_id task_orders.user_id tasks.user_id
    voice_records.user_id withdrawals.user_id`,
  'protects others': `
    blocks.blocked_id refused_buyers.buyer_id refused_buyers.mentor_id room_bans.user_id task_bars.publisher_id
    task_bars.user_id`,
  'has a rule of its own, which ends it or passes it on': `
    articles.user_id crowds.creator_id decisions.user_id devices.user_id identities.user_id map_messages.user_id
    meters.user_id name_endings.user_id room_seats.user_id room_staff.user_id sessions.user_id
    user_interests.user_id videos.user_id`,
  'is gone after some days in any case': `purchases.user_id room_comments.user_id`,
}

it('knows of every table what becomes of it when an account is closed', () => {
  const naming = openDatabase().all<{ name: string }>(sql`
    select child.name || '.' || reference."from" as name
    from sqlite_schema as child, pragma_foreign_key_list(child.name) as reference
    where child.type = 'table' and reference."table" = 'users'`)
  const listed = [
    ...forgotten.map((column) => `${getTableName(column.table)}.${column.name}`),
    ...Object.values(kept).flatMap((names) => names.trim().split(/\s+/)),
  ]
  expect(naming.map(({ name }) => name).sort()).toEqual(listed.sort())
})

it('empties every column that tells who somebody was', () => {
  const { db, person } = createWorld()
  const columns = Object.entries(getTableColumns(users)).filter(
    ([name]) => !['id', 'referrer_id'].includes(name),
  )
  const told = columns.map(([name, { dataType }]) => [
    name,
    { number: 7, string: '[]', json: { young_password: '1234' } }[dataType as string],
  ])
  const user = person({ ...Object.fromEntries(told), closed_at: 0 })
  transact(db, (work) => closeAccount(work, user))
  const closed = db.select().from(users).where(eq(users.id, user.id)).get()!
  const left = told.flatMap(([name]) =>
    isDeepStrictEqual(closed[name as keyof User], user[name as keyof User]) ? [name] : [],
  )
  const countsOnly = `
    chatroom_noble_score common_score created_at liveroom_noble_score nickname_free_count personal_voice_price
    recommend_first_login sign_days signed_at sound_video_count task_ratio waste_id young_type`
  expect(left.sort()).toEqual(countsOnly.trim().split(/\s+/))
})

it('takes posts and visits with the account, and leaves its reports to the operator', async () => {
  const world = createWorld()
  const [mei, bo] = [world.person({ nickname: '小美' }), world.person({ nickname: '阿波' })]
  const [phone, other] = [world.as(mei), world.as(bo)]
  const { id } = world.db.insert(articles).values({ user_id: mei.id, createtime: 1 }).returning().get()
  world.db
    .insert(comments)
    .values({ use_type: Commented.post, target_id: id, user_id: bo.id, describe: '好看', createtime: 2 })
    .run()
  await phone.call('ucenter/viewother', { waste_id: bo.waste_id })
  await other.call('ucenter/viewother', { waste_id: mei.waste_id })
  expect(world.db.select().from(visits).all()).toHaveLength(2)
  const report = { title: '', cate_id: '2', cate_title: '骚扰', pic: [], describe: '', session_code: 0 }
  await phone.call('zuser/addfeedback', { ...report, obj_waste_id: bo.waste_id })

  transact(world.db, (work) => closeAccount(work, mei))
  for (const table of [articles, comments, visits]) expect(world.db.select().from(table).all()).toEqual([])

  const [decision] = (await world.desk.call('decisions', {})).data!
  expect(decision?.lines).toContain(`被举报人：阿波 (${bo.waste_id})`)
  await world.desk.call('decisions', { id: decision!.id, accept: true })
  const told = world.db.select().from(notices).all()
  expect(told.at(-1)).toMatchObject({ user_id: bo.id, memo: expect.stringContaining('经核实确有违规') })
  expect(told.filter(({ user_id }) => user_id === mei.id)).toEqual([])
})
