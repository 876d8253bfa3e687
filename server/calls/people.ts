import { eq } from 'drizzle-orm'
import { peopleCalls } from '#contract/people'
import { accepted, Refusal } from '../answer'
import { expectUser } from '../rules/account/accounts'
import { approach } from '../rules/chat/conversations'
import { countWorks, worksOf } from '../rules/posts/posts'
import { giftScenes, giveGift, giveOnce } from '../rules/gifts'
import { peopleToMeet } from '../rules/people/people'
import { savePosition } from '../rules/people/positions'
import { countersOf, profile } from '../rules/people/profiles'
import { schools } from '../rules/schools'
import { serve } from '../serve'
import { users } from '../tables/users'
import { visits } from '../tables/visits'

export const people = serve(peopleCalls, {
  'ucenter/userview': ({ db, user }, { waste_id }) => {
    const shown = expectUser(db, waste_id)
    return {
      uinfo: profile(db, shown),
      article_number: countWorks(db, user, shown),
      ...countersOf(db, user, shown),
    }
  },

  'ucenter/viewother': (context, { waste_id, ...paging }) => {
    const { db, user, now } = context
    const shown = expectUser(db, waste_id)
    if (shown.id !== user.id)
      db.insert(visits)
        .values({ user_id: shown.id, visitor_id: user.id, visited_at: now })
        .onConflictDoUpdate({ target: [visits.user_id, visits.visitor_id], set: { visited_at: now } })
        .run()
    return { user_info: profile(db, shown), works: worksOf(context, shown, paging) }
  },

  'ucenter/creation': (context, { waste_id, ...paging }) =>
    worksOf(context, expectUser(context.db, waste_id), paging),

  'ucenter/same': peopleToMeet,

  'ucenter/mycare': (work, paging) => peopleToMeet(work, { code: 3, keywords: '', city: '', ...paging }),

  'ucenter/usersound': ({ db, user }, { user_sound }) => {
    // Anybody's phone plays it, so it may only lie here.
    const [value] = /sound\/[\w-]+\.\w+$/.exec(user_sound.value) ?? []
    if (!value) throw new Refusal('请先上传录音')
    const sound_video = JSON.stringify({ ...user_sound, value })
    // The phone asks again when an answer was lost.
    if (sound_video !== user.sound_video) {
      if (!user.sound_video_count) throw new Refusal('修改声音的次数已用完!')
      const sound_video_count = user.sound_video_count - 1
      db.update(users).set({ sound_video, sound_video_count }).where(eq(users.id, user.id)).run()
    }
    return accepted('声音介绍已保存')
  },

  'ucenter/getschool': ({ db, user }, { s_id }) => {
    const university_name = schools.get(s_id)
    if (!university_name) throw new Refusal('没有找到这所学校')
    db.update(users).set({ university_name }).where(eq(users.id, user.id)).run()
  },

  'ucenter/setposition': (work, position) => {
    savePosition(work, work.user, position)
    return accepted('位置已更新')
  },

  'ucenter/brushgiftstalk': (work, { obj_waste_id, purchase_id, gift_id, number }) => {
    giveOnce(work, purchase_id, () => {
      const to = expectUser(work.db, obj_waste_id)
      if (work.user.young_type) throw new Refusal('青少年模式关闭陌生人私信功能!')
      const { id } = giveGift(work, { from: work.user, to, gift_id, number, scene: giftScenes.chat })
      // It is open from now on, also to somebody whose phone never learns that the gift is paid.
      approach(work, work.user, to)
      return id
    })
    return accepted('礼物已送出')
  },
})
