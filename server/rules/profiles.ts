/*
 * Shapes a user row into a public profile and the user's own record, using the row alone and no
 * queries. The own record starts from the public fields and adds private ones.
 */
import type { PublicProfile, UserInfo } from '#contract/user'
import type { Database } from '../database'
import type { User } from '../tables/users'

/** What others may see of a user. */
export function publicProfile(_db: Database, user: User): PublicProfile {
  // Named one by one, so that a new column does not reach others by itself.
  return {
    waste_id: user.waste_id,
    nickname: user.nickname,
    avatar: user.avatar,
    gender: user.gender,
    personal_center_bj: user.personal_center_bj,
    use_label: user.use_label,
    sound_video: user.sound_video,
    real_authentication: user.real_authentication,
  }
}

/** The user's own record, all but the token of the phone that asks. */
export function userRecord(db: Database, user: User): Omit<UserInfo, 'token'> {
  // A missing mobile number goes out as an empty text, with `state` 0 and `mobile_change` 1.
  return {
    ...publicProfile(db, user),
    id: user.id,
    openid: user.openid,
    nickname_wechat: user.nickname_wechat,
    nickname_free_count: user.nickname_free_count,
    sound_video_count: user.sound_video_count,
    mobile: user.mobile ?? '',
    state: user.mobile ? 1 : 0,
    mobile_change: user.mobile ? 0 : 1,
    young_type: user.young_type,
    recommend_first_login: user.recommend_first_login,
    sets: user.sets,
    cares: [],
    thumbs: [],
    thumbsvideo: [],
    thumbsmap: [],
    collectionvideo: [],
  }
}
