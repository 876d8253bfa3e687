import { desc, eq } from 'drizzle-orm'
import { favoriteCalls } from '#contract/favorite'
import { Mark } from '#contract/marks'
import { NoticeKind } from '#contract/notice'
import { accepted, Refusal } from '../answer'
import type { Database, Work } from '../database'
import { countUse } from '../limits'
import { pageOf } from '../queries'
import { shownName, userById, userByNumber } from '../rules/account/accounts'
import { mayRead } from '../rules/posts/posts'
import { isBlocked } from '../rules/people/blocks'
import { follow, unfollow } from '../rules/people/follows'
import { messageOf } from '../rules/mapTalk'
import { mark, unmark } from '../rules/marks'
import { notify } from '../rules/notices'
import { finishTask } from '../rules/stars/dailyTasks'
import { mayWatch } from '../rules/video/videos'
import { type Context, serve } from '../serve'
import { articles } from '../tables/posts'
import { follows } from '../tables/follows'
import { map_messages } from '../tables/mapTalk'
import { type User, users } from '../tables/users'
import { videos } from '../tables/videos'

export const favorite = serve(favoriteCalls, {
  'favorite/create': (work, { classify, target_id, article_id }) => {
    if (classify === Mark.follow) {
      const person = personMeant(work.db, target_id)
      countUse({ follows: work.user.id })
      follow(work, work.user, person)
      return accepted('关注成功')
    }
    if (!finders[classify]?.(work, Number(article_id))) throw new Refusal('内容不存在或已被删除')
    mark(work, work.user, classify, Number(article_id))
    if (classify === Mark.collectVideo) return accepted('收藏成功')
    countUse({ likes: work.user.id })
    tellAuthor(work, work.user, classify, Number(article_id))
    finishTask(work, work.user, 'like')
    return accepted('点赞成功')
  },

  'favorite/cancelcare': (work, { classify, target_id }) => {
    if (classify === Mark.follow) {
      unfollow(work, work.user, personMeant(work.db, target_id))
      return accepted('已取消关注')
    }
    unmark(work, work.user, classify, Number(target_id))
    return accepted(classify === Mark.collectVideo ? '已取消收藏' : '已取消点赞')
  },

  'favorite/mecare': ({ db, user }, paging) => {
    const rows = db
      .select({ target_id: users.waste_id, nickname: shownName, avatar: users.avatar })
      .from(follows)
      .innerJoin(users, eq(users.id, follows.followed_id))
      .where(eq(follows.user_id, user.id))
      .orderBy(desc(follows.created_at), users.id)
    return pageOf(db, rows, paging)
  },
})

/** A user by number, or by the text of a share code, which holds the number as `ucode`. */
function personMeant(db: Database, target: string) {
  const [, query] = target.split('/share.html?')
  const number = query ? new URLSearchParams(query).get('ucode') : target
  const person = number && /^\d+$/.test(number) && userByNumber(db, Number(number))
  if (!person) throw new Refusal('没有找到这个用户')
  return person
}

/** What users can mark besides one another, and whether a user finds a thing with an id. */
const finders: Record<number, (context: Context, id: number) => boolean> = {
  [Mark.likePost]: ({ db, user }, id) => mayRead(db, user, id),
  [Mark.likeMapMessage]: (context, id) => !!messageOf(context, id),
  [Mark.likeVideo]: ({ db, user }, id) => mayWatch(db, user, id),
  [Mark.collectVideo]: ({ db, user }, id) => mayWatch(db, user, id),
}

const liked = {
  [Mark.likePost]: { table: articles, name: '说说', event: 'like' },
  [Mark.likeMapMessage]: { table: map_messages, name: '地图信息', event: 'like-map' },
  [Mark.likeVideo]: { table: videos, name: '视频', event: 'like-video' },
}

function tellAuthor(work: Work, user: User, classify: number, id: number) {
  const { table, name, event } = liked[classify as keyof typeof liked]
  const { user_id } = work.db.select({ user_id: table.user_id }).from(table).where(eq(table.id, id)).get()!
  const author = userById(work.db, user_id)
  if (user_id === user.id || isBlocked(work.db, { by: author, other: user })) return
  notify(work, user_id, {
    classify: NoticeKind.like,
    by: user,
    memo: `赞了你的${name}`,
    event: `${event}:${user.id}:${id}`,
  })
}
