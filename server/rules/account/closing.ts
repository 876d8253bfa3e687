import { randomBytes } from 'node:crypto'
import { and, eq, ne, notInArray, or } from 'drizzle-orm'
import { RoomGroup } from '#contract/roomRoles'
import type { Work } from '../../database'
import { revokeSessions } from '../../sessions'
import { followed_topics } from '../../tables/posts'
import { decisions, type PendingDecision } from '../../tables/decisions'
import { follows } from '../../tables/follows'
import { game_cards } from '../../tables/games'
import { identities } from '../../tables/identities'
import { map_messages } from '../../tables/mapTalk'
import { matchmaking } from '../../tables/matchmaking'
import { match_three } from '../../tables/matchThree'
import { notices } from '../../tables/notices'
import { paper_notes } from '../../tables/paperNotes'
import { photo_walls } from '../../tables/photoWalls'
import { positions } from '../../tables/positions'
import { room_staff } from '../../tables/rooms'
import { shop_choices, shop_links } from '../../tables/shop'
import { coupons, star_tasks } from '../../tables/stars'
import { type User, users } from '../../tables/users'
import { videos } from '../../tables/videos'
import { wishes } from '../../tables/wishes'
import { payout_accounts } from '../../tables/withdrawals'
import { leaveAllGroups } from '../groups'
import { endOrders } from '../mentors/mentorOrders'
import { forgetReactions } from '../reactions'
import { forgetPaymentCode } from '../shop/rebates'
import { leaveRooms } from '../room/roomPeople'
import { endTasks } from '../taskMarket/taskMarket'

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

/** What still moves money once its user is gone. */
const moneyMatters: PendingDecision['kind'][] = ['mentor_order', 'withdrawal', 'rebate_payout', 'task_proof']

/** Closes an account for good. Its phone number and its WeChat account are free for a new one. */
export function closeAccount(work: Work, user: User) {
  const { db, now } = work
  endOrders(work, user)
  endTasks(work, user)
  forgetPaymentCode(work, user.id)
  leaveAllGroups(work, user)
  leaveRooms(work, user)
  // A room can't be without its owner.
  db.delete(room_staff)
    .where(and(eq(room_staff.user_id, user.id), ne(room_staff.group_id, RoomGroup.owner)))
    .run()
  revokeSessions(db, user)
  for (const table of [
    identities,
    positions,
    payout_accounts,
    game_cards,
    matchmaking,
    match_three,
    notices,
    star_tasks,
    coupons,
    followed_topics,
    shop_links,
    shop_choices,
    photo_walls,
    paper_notes,
    wishes,
  ])
    db.delete(table).where(eq(table.user_id, user.id)).run()
  for (const [kind, table] of [
    ['video', videos],
    ['map', map_messages],
  ] as const) {
    const gone = db.delete(table).where(eq(table.user_id, user.id)).returning({ id: table.id }).all()
    for (const { id } of gone) forgetReactions(db, kind, id)
  }
  // Money that is held still goes where it belongs.
  db.delete(decisions)
    .where(and(eq(decisions.user_id, user.id), notInArray(decisions.kind, moneyMatters)))
    .run()
  db.delete(follows)
    .where(or(eq(follows.user_id, user.id), eq(follows.followed_id, user.id)))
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
