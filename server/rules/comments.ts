import { and, desc, eq, isNotNull, isNull, type SQL, sql } from 'drizzle-orm'
import { alias } from 'drizzle-orm/sqlite-core'
import type { Article } from '#contract/posts'
import { type Comment, Commented, type Reply } from '#contract/comment'
import type { MapMessage } from '#contract/mapTalk'
import { NoticeKind } from '#contract/notice'
import type { Video } from '#contract/video'
import { Refusal } from '../answer'
import type { Database } from '../database'
import { addressOf } from '../media/addresses'
import { nodesOf } from '../media/typedText'
import { countOf } from '../queries'
import type { Context } from '../serve'
import { comment_likes, comments } from '../tables/comments'
import { type User, users } from '../tables/users'
import { expectUser, userById } from './account/accounts'
import { postOf } from './posts/posts'
import { expectReader } from './chat/writing'
import { isBlocked } from './people/blocks'
import { doesFollow } from './people/follows'
import { messageOf } from './mapTalk'
import { notify } from './notices'
import { publicProfile } from './people/profiles'
import { isAbout } from './reactions'
import { videoOf } from './video/videos'

/** How each kind of thing that can be commented on is found, by `use_type`, if the user may see it. */
const finders: Record<number, (context: Context, id: number) => Article | Video | MapMessage | undefined> = {
  [Commented.post]: postOf,
  [Commented.map]: messageOf,
  [Commented.video]: videoOf,
}

export function expectCommented(context: Context, use_type: number, id: number) {
  const target = finders[use_type]?.(context, id)
  if (!target) throw new Refusal('内容不存在或已被删除')
  return target
}

export const countComments = (db: Database, use_type: number, target_id: number) =>
  countOf(db, comments, isAbout(use_type, target_id))

/** Whom the author of a post lets comment, by its `is_talk`. All others let everybody. */
const rules: Record<
  number,
  { refusal: string; admits: (db: Database, user: User, author: User) => boolean }
> = {
  0: { refusal: '作者关闭了评论', admits: () => false },
  2: { refusal: '作者只允许粉丝评论', admits: (db, user, author) => follows(db, user, author) },
  3: { refusal: '作者只允许自己关注的人评论', admits: (db, user, author) => follows(db, author, user) },
}

const follows = (db: Database, follower: User, followed: User) =>
  follower.id === followed.id || doesFollow(db, follower, followed)

interface Written {
  use_type: number
  article_id: number
  /** 0 for a comment on the thing itself. */
  pid: number
  /** As typed, emoji as bracket codes. */
  describe: string
  /** The place of a picture. */
  images: string
}

/** Adds a comment or a reply, tells whom it answers, and answers its id. */
export function comment(context: Context, { use_type, article_id, pid, describe, images }: Written) {
  const { db, user, now } = context
  if (!describe && !images) throw new Refusal('说点什么再发送吧')
  const target = expectCommented(context, use_type, article_id)
  const author = expectUser(db, target.waste_id)
  const rule = 'is_talk' in target ? rules[target.is_talk] : undefined
  if (rule && !rule.admits(db, user, author)) throw new Refusal(rule.refusal)

  const answered = and(eq(comments.id, pid), isNull(comments.parent_id), isAbout(use_type, article_id))
  const parent = pid ? db.select().from(comments).where(answered).get() : undefined
  if (pid && !parent) throw new Refusal('这条评论已被删除')
  const concerned = parent ? userById(db, parent.user_id) : author
  if ([author, concerned].some((by) => isBlocked(db, { by, other: user })))
    throw new Refusal('对方不接受你的评论')
  for (const reader of [author, concerned]) expectReader(user, reader, [describe])
  const { id } = db
    .insert(comments)
    .values({
      use_type,
      target_id: article_id,
      parent_id: parent?.id,
      user_id: user.id,
      describe,
      images,
      createtime: now,
    })
    .returning()
    .get()
  if (concerned.id !== user.id)
    notify(context, concerned.id, {
      classify: NoticeKind.comment,
      by: user,
      memo: parent ? '回复了你的评论' : '评论了你的作品',
    })
  return id
}

/** So many comments on one thing are shown at most, and so many replies to them: the latest. */
const [MOST, MOST_REPLIES] = [300, 1000]

/** The comments on a thing, the newest first, each with its replies in the order in which they were written. */
export function commentsOn({ db, origin }: Context, use_type: number, target_id: number): Comment[] {
  const fans = alias(users, 'fans')
  const like = db
    .select({ all: sql`json_group_array(${fans.waste_id})` })
    .from(comment_likes)
    .innerJoin(fans, eq(fans.id, comment_likes.user_id))
    .where(eq(comment_likes.comment_id, comments.id))
  const latest = (which: SQL, most: number) =>
    db
      .select({ comment: comments, author: users, like: sql<string>`${like}`.as('like') })
      .from(comments)
      .innerJoin(users, eq(users.id, comments.user_id))
      .where(and(isAbout(use_type, target_id), which))
      .orderBy(desc(comments.id))
      .limit(most)
      .all()
  const record = ({ comment, author, like }: ReturnType<typeof latest>[number]): Reply => ({
    id: comment.id,
    waste_id: author.waste_id,
    user: publicProfile(author),
    state: 1,
    describe: nodesOf(comment.describe, origin),
    images: addressOf(comment.images, origin),
    createtime: comment.createtime,
    like,
  })

  const replies = latest(isNotNull(comments.parent_id), MOST_REPLIES).toReversed()
  return latest(isNull(comments.parent_id), MOST).map((row) => ({
    ...record(row),
    childs: replies.filter(({ comment }) => comment.parent_id === row.comment.id).map(record),
  }))
}
