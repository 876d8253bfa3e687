import { and, desc, eq, getTableColumns, inArray, ne, not, or, type SQL, sql } from 'drizzle-orm'
import type { Article } from '#contract/article'
import type { PagedData } from '#contract/call'
import { Mark } from '#contract/marks'
import type { WorksData } from '#contract/people'
import { Visibility } from '#contract/visibility'
import type { Database } from '../database'
import { countOf, pageOf } from '../queries'
import type { Context } from '../serve'
import { articles, articleTopics, topics } from '../tables/articles'
import { gift_records } from '../tables/gifts'
import { marks } from '../tables/marks'
import { type User, users } from '../tables/users'
import { isFollowing, isRelated } from './follows'
import { giftScenes } from './gifts'
import { publicProfile } from './profiles'

const { everybody, categories, elsewhere } = Visibility
const forAll = inArray(articles.is_all, [everybody, categories, elsewhere])
const isShown = not(sql`coalesce(${users.sets} ->> '$.is_hide_trends', 0) = 1`)

/**
 * In a query on `articles` and their authors in `users`: the posts that a user may see at all. The phone hides
 * more, since some posts belong into some lists only.
 */
export function visibleTo(db: Database, viewer: User): SQL {
  const related = isRelated(db, viewer.id, articles.user_id)
  const open = or(
    forAll,
    and(eq(articles.is_all, Visibility.strangers), not(related)),
    and(eq(articles.is_all, Visibility.related), related),
  )
  return or(eq(articles.user_id, viewer.id), and(open, isShown))!
}

/** A post and its author, if people outside the app may see it too. */
export const publicArticle = (db: Database, id: number) =>
  db
    .select({ article: getTableColumns(articles), author: getTableColumns(users) })
    .from(articles)
    .innerJoin(users, eq(users.id, articles.user_id))
    .where(and(eq(articles.id, id), forAll, isShown))
    .get()

/** Posts as records, newest first: those that the viewer may see and `where` picks. */
export function articlePage(
  { db, user: viewer, origin }: Context,
  where: SQL | undefined,
  paging: { page: number; pagesize: number },
): PagedData<Article> {
  const rows = db
    .select({
      article: getTableColumns(articles),
      author: getTableColumns(users),
      follows_viewer: sql<number>`${isFollowing(db, articles.user_id, viewer.id)}`.as('follows_viewer'),
    })
    .from(articles)
    .innerJoin(users, eq(users.id, articles.user_id))
    .where(and(visibleTo(db, viewer), where))
    .orderBy(desc(articles.id))
    .$dynamic()
  const page = pageOf(db, rows, paging)
  return {
    ...page,
    data: page.data.map(({ article, author, follows_viewer }) => ({
      ...articleRecord(db, article, origin),
      waste_id: author.waste_id,
      user: { ...publicProfile(author), cares: follows_viewer ? [viewer.waste_id] : [] },
    })),
  }
}

/** Media of the sample world are kept as paths, since every phone reaches the server by a name of its own. */
export const addressOf = (path: string, origin: string) =>
  !path || path.startsWith('http') ? path : `${origin}/oss/${path}`

function articleRecord(db: Database, article: typeof articles.$inferSelect, origin: string) {
  const { id, createtime, describe, pic, is_all, is_talk, share_number, city } = article
  const media = pic.map((item) => ({
    ...item,
    value: addressOf(item.value, origin),
    toppic: addressOf(item.toppic, origin),
    original: addressOf(item.original, origin),
  }))
  const cates = db
    .select({ id: topics.id, title: topics.title })
    .from(articleTopics)
    .innerJoin(topics, eq(topics.id, articleTopics.topic_id))
    .where(eq(articleTopics.article_id, id))
    .all()
  const given = and(eq(gift_records.scene, giftScenes.post), eq(gift_records.scene_id, String(id)))
  return {
    id,
    createtime,
    describe,
    pic: JSON.stringify(media),
    say_ids: cates.map((topic) => topic.id).join(','),
    cates,
    is_all,
    is_talk,
    like_number: countOf(db, marks, and(eq(marks.classify, Mark.likePost), eq(marks.target_id, id))),
    gift_number: countOf(db, gift_records, given),
    share_number,
    city,
    state: 1,
  }
}

/** Whether a user finds a post with this id. */
export function mayRead(db: Database, viewer: User, id: number) {
  const found = db
    .select({ id: articles.id })
    .from(articles)
    .innerJoin(users, eq(users.id, articles.user_id))
    .where(and(eq(articles.id, id), visibleTo(db, viewer)))
    .get()
  return found !== undefined
}

/** A user's works as another may see them. Only the author finds anything in the locked column. */
export function worksOf(
  context: Context,
  author: User,
  paging: { page: number; pagesize: number },
): WorksData {
  const own = eq(articles.user_id, author.id)
  const columns = [
    { name: '作品', where: ne(articles.is_all, Visibility.author) },
    { name: '私密', where: eq(articles.is_all, Visibility.author) },
  ]
  return columns.map(({ name, where }) => {
    const release = articlePage(context, and(own, where), paging)
    return { name, number: release.total, release }
  })
}
