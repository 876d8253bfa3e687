/*
 * Shapes a stored user row into what different readers get: strangers, lists, profile pages and
 * the user's own phone. The public fields are the common base, spread into the list entry, the
 * profile and the own record, which then add their own. Switches in `sets` decide what is held
 * back from others, and the own record does not apply them. Counts, cards and marks are looked up
 * in the database at the time of the call.
 */
import { and, eq, inArray } from 'drizzle-orm'
import { Mark } from '#contract/marks'
import type { CareData, ListedUser, Profile } from '#contract/people'
import type { PublicProfile, Settings, UserInfo } from '#contract/user'
import type { Database, Work } from '../../database'
import { countOf } from '../../queries'
import { articles } from '../../tables/posts'
import { follows } from '../../tables/follows'
import { gift_records } from '../../tables/gifts'
import { marks } from '../../tables/marks'
import type { User } from '../../tables/users'
import { visits } from '../../tables/visits'
import { gameCards } from '../gameCards'
import { notesLeft, refreshesToday } from '../dailyUses'
import { followedBy } from './follows'
import { balanceOf } from '../money/ledger'
import { ladders, levelOf } from './levels'
import { markedBy } from '../marks'
import { matchmakingOf } from '../matchmaking/matchmaking'
import { changesLeft } from '../profileChanges'
import { shopProfile } from '../shop/shopProfile'
import { daysInARow, hasSigned } from '../stars/stars'
import { taskFlags } from '../stars/dailyTasks'

/** What others may see of a user, as lists carry it. */
export function publicProfile(user: User): PublicProfile {
  // The fields are picked by name, so a new column of `users` stays private until it is added
  // here. The common ladder is taken to have a level for any score, hence the `!`; the other two
  // results go out as they come.
  return {
    waste_id: user.waste_id,
    nickname: user.nickname,
    nickname_wechat: user.nickname_wechat,
    avatar: user.avatar,
    gender: user.gender,
    personal_center_bj: user.personal_center_bj,
    use_label: user.use_label,
    sound_video: user.sound_video,
    bio: user.bio,
    real_authentication: user.real_authentication,
    commonlevel: levelOf(ladders.common, user.common_score)!,
    chatroomnoble: levelOf(ladders.chatroom, user.chatroom_noble_score),
    liveroomnoble: levelOf(ladders.liveroom, user.liveroom_noble_score),
  }
}

/** The city that others see of a user; empty where that is hidden. */
export const cityOf = ({ sets, city_name }: User) => (sets.is_hide_area ? '' : city_name)

/**
 * One switch hides both province and city, as empty strings, so the fields stay present.
 */
export const listedUser = (user: User): ListedUser => ({
  ...publicProfile(user),
  province: user.sets.is_hide_area ? '' : user.province_name,
  city: cityOf(user),
})

/** A user's profile as others see it. */
export function profile(db: Database, user: User): Profile {
  // No viewer is passed in, so hidden cards are left out even when users open their own profile.
  // The number of gifts counts rows of `gift_records`.
  return {
    ...publicProfile(user),
    atlas: user.atlas,
    card: user.sets.is_hide_card ? [] : gameCards(db, user),
    get_gift_number: countOf(db, gift_records, eq(gift_records.receiver_id, user.id)),
  }
}

/** The counters of a profile, as far as the user shows them to others. */
export function countersOf(
  db: Database,
  viewer: User,
  user: User,
): Omit<CareData, 'uinfo' | 'article_number'> {
  const { sets } = user
  const own = viewer.id === user.id
  // Not run by itself: it becomes a subquery of the `favor` count. The kind of mark is checked
  // there as well, since a target id alone does not tell a post from a video.
  const works = db.select({ id: articles.id }).from(articles).where(eq(articles.user_id, user.id))
  // Spreading `false` adds nothing, so hidden follow counters are absent, not 0. `me_care` counts
  // whom the user follows, `care` who follows the user.
  return {
    favor: countOf(db, marks, and(eq(marks.classify, Mark.likePost), inArray(marks.target_id, works))),
    ...((own || !sets.is_hide_care_all) && {
      me_care: countOf(db, follows, eq(follows.user_id, user.id)),
      care: countOf(db, follows, eq(follows.followed_id, user.id)),
    }),
    visitor: countOf(db, visits, eq(visits.user_id, user.id)),
    ip_address: { city: own ? user.city_name : cityOf(user) },
  }
}

/** The user's own settings. Whoever knew the password of youth mode, however enciphered, could leave it. */
export function settingsOf({ sets }: User): Partial<Settings> {
  // Everything but the password passes, so another secret added to `sets` must be taken out here
  // too. The rest is a new object and the row keeps its password.
  const { young_password, ...shown } = sets
  return shown
}

/** The user's own record, all but the token of the phone that asks. */
export function userRecord(work: Work, user: User): Omit<UserInfo, 'token'> {
  const { db, now } = work
  const days = daysInARow(user, now)
  // Three days in a row become the text `[1,2,3]`, none an empty text. The ledger's balance is
  // divided by 100, so 1250 goes out as 12.5. Without a mobile number `state` is 0 and
  // `mobile_change` 1, with one the reverse.
  return {
    ...publicProfile(user),
    ...matchmakingOf(db, user),
    ...shopProfile(db, user),
    id: user.id,
    openid: user.openid,
    birthday: user.birthday,
    interest_arr: user.interest_arr,
    university_name: user.university_name,
    area_code: user.area_code,
    address: user.address,
    province_name: user.province_name,
    city_name: user.city_name,
    area_name: user.area_name,
    nickname_free_count: user.nickname_free_count,
    bio_count: changesLeft(work, user, 'bio'),
    sound_video_count: user.sound_video_count,
    mobile: user.mobile ?? '',
    state: user.mobile ? 1 : 0,
    mobile_change: user.mobile ? 0 : 1,
    young_type: user.young_type,
    recommend_first_login: user.recommend_first_login,
    card: gameCards(db, user),
    today_refreash_atlas: refreshesToday(work, user),
    today_send_paper_number: notesLeft(work, user),
    task_ratio: user.task_ratio,
    common_virtual_price: balanceOf(db, user, 'account_common_virtual_price') / 100,
    common_score: user.common_score,
    chatroom_noble_score: user.chatroom_noble_score,
    today_sign: Number(hasSigned(user, now)),
    week_daily_tasks: days ? JSON.stringify(Array.from({ length: days }, (_, i) => i + 1)) : '',
    ...taskFlags(work, user),
    sets: settingsOf(user),
    cares: followedBy(db, user),
    thumbs: markedBy(db, user, Mark.likePost),
    thumbsvideo: markedBy(db, user, Mark.likeVideo),
    thumbsmap: markedBy(db, user, Mark.likeMapMessage),
    collectionvideo: markedBy(db, user, Mark.collectVideo),
  }
}
