import { and, count, desc, eq, inArray, ne, not, or, type SQL, sql } from 'drizzle-orm'
import { alias } from 'drizzle-orm/sqlite-core'
import type { Article, Topic } from '#contract/posts'
import type { PagedData } from '#contract/call'
import { Commented } from '#contract/comment'
import { Mark } from '#contract/marks'
import type { WorksData } from '#contract/people'
import { Visibility } from '#contract/visibility'
import type { Database } from '../../database'
import { addressOf, jsonOf } from '../../media/addresses'
import { pageOf, type Paging } from '../../queries'
import type { Context } from '../../serve'
import { articles, article_topics, topics } from '../../tables/posts'
import { comments } from '../../tables/comments'
import { type User, users } from '../../tables/users'
import { isUnparted } from '../people/blocks'
import { isFollowing, isRelated } from '../people/follows'
import { giftScenes } from '../gifts'
import { publicProfile } from '../people/profiles'
import { commentsBelow, giftsFor, isAbout, marksOn } from '../reactions'

const { everybody, categories, elsewhere } = Visibility
const forAll = inArray(articles.is_all, [everybody, categories, elsewhere])
export const isShown = not(sql`coalesce(${users.sets} ->> '$.is_hide_trends', 0) = 1`)

/**
 * In a query on `articles` and their authors in `users`: the posts that a user may see at all. The phone hides
 * more, since some posts belong into some lists only.
 */
function visibleTo(db: Database, viewer: User): SQL {
  return or(eq(articles.user_id, viewer.id), and(or(forAll, byRelation(db, viewer)), isShown))!
}

/**
 * In a query on `articles`: the posts that only related people may see, or only strangers, if the viewer is one. Whoever a
 * block parts is neither.
 */
export function byRelation(db: Database, viewer: User): SQL {
  const related = isRelated(db, viewer.id, articles.user_id)
  const isStranger = and(not(related), isUnparted(db, viewer.id, articles.user_id))
  return or(
    and(eq(articles.is_all, Visibility.strangers), isStranger),
    and(eq(articles.is_all, Visibility.related), related),
  )!
}

/** A post and its author, if people outside the app may see it too. */
export const publicPost = (db: Database, id: number) =>
  db
    .select({ article: articles, author: users })
    .from(articles)
    .innerJoin(users, eq(users.id, articles.user_id))
    .where(and(eq(articles.id, id), forAll, isShown))
    .get()

/** In a query on `articles` and their authors in `users`: what makes up the records of posts for a viewer. */
const fieldsFor = (db: Database, viewer: User) => ({
  article: articles,
  author: users,
  follows_viewer: sql<number>`${isFollowing(db, articles.user_id, viewer.id)}`.as('follows_viewer'),
  ...surroundings(db),
})

/** Posts as records, newest first: those that the viewer may see and `where` picks. */
function articlesFor({ db, user: viewer }: Context, where: SQL | undefined) {
  return db
    .select(fieldsFor(db, viewer))
    .from(articles)
    .innerJoin(users, eq(users.id, articles.user_id))
    .where(and(visibleTo(db, viewer), where))
    .orderBy(desc(articles.id))
}

function articlePage(context: Context, where: SQL | undefined, paging: Paging): PagedData<Article> {
  const page = pageOf(context.db, articlesFor(context, where), paging)
  return { ...page, data: page.data.map((row) => articleRecord(row, context)) }
}

/** A post as its viewer sees it, if they may see it at all. */
export function postOf(context: Context, id: number): Article | undefined {
  const row = articlesFor(context, eq(articles.id, id)).get()
  return row && articleRecord(row, context)
}

/** Posts as their viewer sees them, newest first. */
export const postsOf = (context: Context, ids: number[]) =>
  articlesFor(context, inArray(articles.id, ids))
    .all()
    .map((row) => articleRecord(row, context))

const commenters = alias(users, 'commenters')

/** In a query on `articles`: what other tables know of each post. */
function surroundings(db: Database) {
  const topic = sql`json_object('id', ${topics.id}, 'title', ${topics.title})`
  const cates = db
    .select({ all: sql`json_group_array(${topic})` })
    .from(article_topics)
    .innerJoin(topics, eq(topics.id, article_topics.topic_id))
    .where(eq(article_topics.article_id, articles.id))
  const latest = db
    .select({ talk: sql`json_object('user', json_object('avatar', ${commenters.avatar}))`.as('talk') })
    .from(comments)
    .innerJoin(commenters, eq(commenters.id, comments.user_id))
    .where(isAbout(Commented.post, articles.id))
    .orderBy(desc(comments.id))
    .limit(3)
  return {
    cates: sql`${cates}`.mapWith((text: string) => JSON.parse(text) as Topic[]).as('cates'),
    talks: commentsBelow(db, Commented.post, articles.id).as('talks'),
    newtalks: sql`(select json_group_array(json(talk)) from ${latest})`
      .mapWith((text: string) => JSON.parse(text) as Article['newtalks'])
      .as('newtalks'),
    // Its author likes it without saying so.
    like_number: sql<number>`1 + ${marksOn(db, Mark.likePost, articles.id)}`.as('like_number'),
    gift_number: giftsFor(db, giftScenes.post, articles.id).as('gift_number'),
  }
}

type ArticleRow = NonNullable<ReturnType<ReturnType<typeof articlesFor>['get']>>

function articleRecord(
  { article, author, follows_viewer, cates, ...counted }: ArticleRow,
  { user: viewer, origin }: Context,
): Article {
  const { id, createtime, describe, pic, is_all, is_talk, share_number, city } = article
  return {
    id,
    waste_id: author.waste_id,
    user: { ...publicProfile(author), cares: follows_viewer ? [viewer.waste_id] : [] },
    createtime,
    describe,
    pic: jsonOf(pic, addressOf, origin),
    say_ids: cates.map((topic) => topic.id).join(','),
    cates,
    is_all,
    is_talk,
    share_number,
    city,
    state: 1,
    ...counted,
  }
}

/** How many of the posts that `where` picks a user may see. */
const countPosts = (db: Database, viewer: User, where: SQL) =>
  db
    .select({ total: count() })
    .from(articles)
    .innerJoin(users, eq(users.id, articles.user_id))
    .where(and(where, visibleTo(db, viewer)))
    .get()!.total

/** Whether a user finds a post with this id. */
export const mayRead = (db: Database, viewer: User, id: number) =>
  countPosts(db, viewer, eq(articles.id, id)) > 0

/** In a query on `articles`: all but those that lie in the locked column. */
const unlocked = ne(articles.is_all, Visibility.author)

export const countWorks = (db: Database, viewer: User, author: User) =>
  countPosts(db, viewer, and(eq(articles.user_id, author.id), unlocked)!)

/** A user's works as another may see them. Only the author finds anything in the locked column. */
export function worksOf(context: Context, author: User, paging: Paging): WorksData {
  const own = eq(articles.user_id, author.id)
  const columns = [
    { name: '作品', where: unlocked },
    { name: '私密', where: eq(articles.is_all, Visibility.author) },
  ]
  return columns.map(({ name, where }) => {
    const release = articlePage(context, and(own, where), paging)
    return { name, number: release.total, release }
  })
}
