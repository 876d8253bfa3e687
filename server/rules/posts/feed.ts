/*
 * Pages through posts for the square, for minors and for a single topic. Each exported function
 * describes its choice as a `Source` and leaves the rest to `feedPage`. That first collects the
 * ids of one page under the rules of visibility, then has `postsOf` load the full records, which
 * checks visibility again.
 */
import { and, desc, eq, inArray, or, type SQL, sql } from 'drizzle-orm'
import type { SQLiteColumn, SQLiteTable } from 'drizzle-orm/sqlite-core'
import { type Article, type postCalls, Square, SquareTab } from '#contract/posts'
import type { PagedData, Received } from '#contract/call'
import { Visibility } from '#contract/visibility'
import { idsOf, type Paging, uncountedPage } from '../../queries'
import type { Context } from '../../serve'
import { article_topics, articles } from '../../tables/posts'
import { follows } from '../../tables/follows'
import { users } from '../../tables/users'
import { isUnparted } from '../people/blocks'
import { postsOf, byRelation, isShown } from './posts'

/**
 * An empty source narrows nothing. A column given as `id` must equal `articles.id` in the joined
 * rows, because the records are loaded by it.
 */
interface Source {
  where?: SQL
  /** A table that picks the posts. */
  by?: [table: SQLiteTable, on: SQL]
  /** The ids of the posts, in the table whose index has them in their order. */
  id?: SQLiteColumn
}

/**
 * One page of a feed, newest first. Its ids are read from an index and no further than needed, so that it takes no longer
 * with each new post.
 */
function feedPage(
  context: Context,
  { where, by, id = articles.id }: Source,
  inCategory: boolean,
  paging: Paging,
): PagedData<Article> {
  const { db, user } = context
  // Posts for categories only and posts for elsewhere only exclude each other here. Posts locked
  // to their author match neither this list nor `byRelation`, so they stay out of feeds even for
  // the author.
  const open = [Visibility.everybody, inCategory ? Visibility.categories : Visibility.elsewhere]
  // A join with topics repeats a post once per topic, hence the distinct ids. Authors find their
  // own posts despite hidden trends.
  const query = db
    .selectDistinct({ id: sql<number>`${id}` })
    .from(articles)
    .innerJoin(users, eq(users.id, articles.user_id))
    .where(
      and(
        where,
        or(inArray(articles.is_all, open), byRelation(db, user)),
        or(eq(articles.user_id, user.id), and(isShown, isUnparted(db, user.id))),
      ),
    )
    .orderBy(desc(id))
    .$dynamic()
  // The join is added to the query in place, so its result need not be kept.
  if (by) query.innerJoin(...by)

  const page = uncountedPage(query, paging)
  // `postsOf` sorts by descending id itself, which keeps the order of the page.
  return { ...page, data: postsOf(context, idsOf(page.data)) }
}

type Asked = Received<(typeof postCalls)['article/square']>

export function squarePage(context: Context, { main_type, type, cityname, ...paging }: Asked) {
  const follower = eq(follows.user_id, context.user.id)
  const followed: Source = { by: [follows, and(follower, eq(follows.followed_id, articles.user_id))!] }
  const tabs: Record<number, Source> = {
    [SquareTab.topics]: {
      by: [article_topics, eq(article_topics.article_id, articles.id)],
      id: article_topics.article_id,
    },
    [SquareTab.city]: { where: eq(articles.city, cityname) },
  }
  // The followed square ignores the tab's source. An unknown tab falls back to an empty source.
  const source = main_type === Square.followed ? followed : (tabs[type] ?? {})
  return feedPage(context, source, type in tabs, paging)
}

export const pageForMinors = (context: Context, paging: Paging) =>
  feedPage(context, { where: eq(articles.for_minors, true) }, false, paging)

export function topicPage(context: Context, id: number, paging: Paging) {
  const inTopic = and(eq(article_topics.article_id, articles.id), eq(article_topics.topic_id, id))!
  return feedPage(context, { by: [article_topics, inTopic], id: article_topics.article_id }, true, paging)
}
