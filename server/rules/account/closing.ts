import { randomBytes } from 'node:crypto'
import { and, eq, inArray, ne, notInArray } from 'drizzle-orm'
import { RoomGroup } from '#contract/roomRoles'
import { Refusal } from '../../answer'
import type { Work } from '../../database'
import { countOf } from '../../queries'
import { revokeSessions } from '../../sessions'
import { blocks } from '../../tables/blocks'
import { decisions, type PendingDecision } from '../../tables/decisions'
import { follows } from '../../tables/follows'
import { game_cards } from '../../tables/games'
import { map_messages } from '../../tables/mapTalk'
import { matchmaking } from '../../tables/matchmaking'
import { match_three } from '../../tables/matchThree'
import { own_moods } from '../../tables/moods'
import { notices } from '../../tables/notices'
import { paper_notes } from '../../tables/paperNotes'
import { photo_walls } from '../../tables/photoWalls'
import { positions } from '../../tables/positions'
import { articles, followed_topics } from '../../tables/posts'
import { profile_changes } from '../../tables/profileChanges'
import { room_staff } from '../../tables/rooms'
import { payment_codes, shop_choices, shop_links } from '../../tables/shop'
import { coupons, star_tasks } from '../../tables/stars'
import { type User, users } from '../../tables/users'
import { videos } from '../../tables/videos'
import { visits } from '../../tables/visits'
import { wishes } from '../../tables/wishes'
import { payout_accounts } from '../../tables/withdrawals'
import { leaveAllGroups } from '../groups'
import { awaitedIncome, endOrders } from '../mentors/mentorOrders'
import { tellOfSignOut } from '../push'
import { forgetReactions } from '../reactions'
import { leaveRooms } from '../room/roomPeople'
import { coins, ownedMoney, yuan } from '../money/ledger'
import { awaitedRebates } from '../shop/rebates'
import { awaitedRewards, leaveRewardTasks } from '../shop/rewardTasks'
import { couponsOf } from '../stars/coupons'
import { awaitedPay, endTasks } from '../taskMarket/taskMarket'
import { forgetIdentity } from './identities'

/** What remains to be seen of a closed account, beside the letters that others have. */
const empty = {
  nickname: '已注销用户',
  nickname_wechat: '',
  avatar: 'play/ucenter-avatar.jpg',
  gender: 0,
  personal_center_bj: '',
  use_label: '',
  sound_video: '',
  bio: '',
  birthday: '',
  university_name: '',
  area_code: '',
  address: '',
  province_name: '',
  city_name: '',
  area_name: '',
  atlas: '',
  interest_arr: '',
  real_authentication: 0,
  sets: { is_hide_card: 1, is_hide_trends: 1, is_hide_care_all: 1, is_hide_area: 1, is_hide_personality: 1 },
}

/** Rows go with the account that these columns name. Whatever else names users is listed in `closing.test.ts`. */
export const forgotten = [
  blocks.user_id,
  coupons.user_id,
  followed_topics.user_id,
  follows.followed_id,
  follows.user_id,
  game_cards.user_id,
  match_three.user_id,
  matchmaking.user_id,
  notices.user_id,
  own_moods.user_id,
  paper_notes.user_id,
  payment_codes.user_id,
  payout_accounts.user_id,
  photo_walls.user_id,
  positions.user_id,
  profile_changes.user_id,
  shop_choices.user_id,
  shop_links.user_id,
  star_tasks.user_id,
  visits.user_id,
  visits.visitor_id,
  wishes.user_id,
]

/** What still moves money once its user is gone, and reports: whoever is driven away has still asked for help. */
const lasting: PendingDecision['kind'][] = ['mentor_order', 'report', 'crowd_report', 'room_report']

/** The operator compares whom they pay with the user, and what is refused comes back: both need the account. */
function expectNoPayout({ db }: Work, user: User) {
  const payouts = inArray(decisions.kind, ['withdrawal', 'rebate_payout'])
  if (countOf(db, decisions, and(eq(decisions.user_id, user.id), payouts)))
    throw new Refusal('你有提现正在审核，请等审核结束后再注销账号')
}

/** What is lost with an account, as its owner reads it before closing it: "12.5星币". */
export function lossesOf(work: Work, user: User) {
  expectNoPayout(work, user)
  const { db } = work
  const items = couponsOf(work, user).map(({ title }) => title)
  const awaited = [
    { source: '订单收入', cents: awaitedIncome(db, user), textOf: coins },
    { source: '任务收入', cents: awaitedPay(db, user), textOf: coins },
    { source: '任务奖励', cents: awaitedRewards(db, user), textOf: yuan },
    { source: '购物返佣', cents: awaitedRebates(db, user), textOf: yuan },
  ]
  return [
    ...ownedMoney(db, user),
    ...items,
    ...awaited
      .filter(({ cents }) => cents)
      .map(({ source, cents, textOf }) => `未到账的${source}${textOf(cents)}`),
  ]
}

/** Closes an account for good. Its phone number and its WeChat account are free for a new one. */
export function closeAccount(work: Work, user: User) {
  const { db, now } = work
  expectNoPayout(work, user)
  // First of all: what ends now is news for others only.
  tellOfSignOut(work, user)
  revokeSessions(db, user)
  endOrders(work, user)
  endTasks(work, user)
  leaveRewardTasks(work, user)
  forgetIdentity(work, user.id)
  leaveAllGroups(work, user)
  leaveRooms(work, user)
  // A room can't be without its owner.
  db.delete(room_staff)
    .where(and(eq(room_staff.user_id, user.id), ne(room_staff.group_id, RoomGroup.owner)))
    .run()
  for (const column of forgotten) db.delete(column.table).where(eq(column, user.id)).run()
  for (const [kind, table] of [
    ['post', articles],
    ['video', videos],
    ['map', map_messages],
  ] as const) {
    const gone = db.delete(table).where(eq(table.user_id, user.id)).returning({ id: table.id }).all()
    for (const { id } of gone) forgetReactions(db, kind, id)
  }
  db.delete(decisions)
    .where(and(eq(decisions.user_id, user.id), notInArray(decisions.kind, lasting)))
    .run()
  db.update(users)
    .set({
      ...empty,
      username: null,
      password_hash: null,
      payment_password_hash: null,
      mobile: null,
      openid: randomBytes(16).toString('hex'),
      closed_at: now,
    })
    .where(eq(users.id, user.id))
    .run()
}
