/*
 * Looks up, creates, follows and ranks the topics of posts. Typed titles pass `checkedTitle`
 * before they are searched for or stored, so that both sides compare the same trimmed text.
 * Opening a topic's list raises its `click_number`, and that number orders the suggestions while
 * writing and the topics on offer.
 */
import { desc, eq, inArray, notInArray, or, sql } from 'drizzle-orm'
import type { Topic, TopicRow } from '#contract/posts'
import { topicRefusal } from '#contract/titles'
import { Refusal } from '../../answer'
import { countUse, hasCounted } from '../../limits'
import { beginsWith, idsOf, isBeyondLists, type Paging } from '../../queries'
import type { Context } from '../../serve'
import { article_topics, articles, followed_topics, topics } from '../../tables/posts'

/** More than anybody looks through while writing. */
const OFFERED = 30

/**
 * With `self` the title plays no part in the search.
 */
interface Wanted {
  title: string
  code?: 'self'
}

/** A user's own topics are those that the user has created or written about. */
export function topicsToChoose({ db, user }: Context, { title, code }: Wanted): TopicRow[] {
  const written = db
    .select({ id: article_topics.topic_id })
    .from(article_topics)
    .innerJoin(articles, eq(articles.id, article_topics.article_id))
    .where(eq(articles.user_id, user.id))
  const own = or(eq(topics.user_id, user.id), inArray(topics.id, written))
  const { id, click_number } = topics
  // Three cases: the user's own topics, newest first; those whose title begins with the typed
  // text; or, with no text, those looked at most. Equal numbers of views are settled by the newer
  // id.
  return db
    .select({ id, title: topics.title, click_number })
    .from(topics)
    .where(code === 'self' ? own : title ? beginsWith(topics.title, title) : undefined)
    .orderBy(...(code === 'self' ? [desc(id)] : [desc(click_number), desc(id)]))
    .limit(OFFERED)
    .all()
}

const findTopic = ({ db }: Context, title: string) =>
  db.select({ id: topics.id }).from(topics).where(eq(topics.title, title)).get()

/**
 * Counts against the user's limit for titles before the insert; finding an existing topic costs
 * nothing.
 */
function addTopic({ db, user }: Context, title: string) {
  countUse({ titles: user.id })
  return db.insert(topics).values({ title, user_id: user.id }).returning({ id: topics.id }).get()
}

/**
 * Trims before judging. `idsOfTopics` runs this over its whole list first, so one refused title
 * means that none of them is created.
 */
function checkedTitle(typed: string) {
  const title = typed.trim()
  const refused = topicRefusal(title)
  if (refused) throw new Refusal(refused)
  return title
}

export function createTopic(context: Context, typed: string) {
  const title = checkedTitle(typed)
  // Here an existing title is an error, while `idsOfTopics` simply takes its id.
  if (findTopic(context, title)) throw new Refusal('这个话题已经有了，可以直接使用')
  addTopic(context, title)
}

/** The ids of the topics with these titles. Those that nobody has written about yet are created. */
export const idsOfTopics = (context: Context, titles: string[]) =>
  titles.map(checkedTitle).map((title) => (findTopic(context, title) ?? addTopic(context, title)).id)

export function topicOf({ db }: Context, id: number) {
  const { title, describe } = topics
  const topic = db.select({ id: topics.id, title, describe }).from(topics).where(eq(topics.id, id)).get()
  if (!topic) throw new Refusal('话题不存在')
  return topic
}

/** Somebody has opened the list of a topic's posts. */
export function countView({ db, user }: Context, id: number) {
  // A view that does not count is passed over silently, so the list still opens.
  if (!hasCounted({ topicViews: user.id })) return
  // The database adds the one itself, so no earlier reading of the number can overwrite a newer
  // one.
  db.update(topics)
    .set({ click_number: sql`${topics.click_number} + 1` })
    .where(eq(topics.id, id))
    .run()
}

/** A few topics: those that the user follows, then those that are looked at most. */
export function topicsOnOffer({ db, user }: Context, { page, pagesize }: Paging): Topic[] {
  if (isBeyondLists({ page, pagesize })) return []
  // Both queries fetch up to the end of the page, as either might have to fill it alone. For page
  // 3 of 10 that is 30 each; with 12 followed topics, the slice from 20 to 30 holds the others at
  // indexes 8 to 17.
  const most = page * pagesize
  const fields = { id: topics.id, title: topics.title }
  const followed = db
    .select(fields)
    .from(followed_topics)
    .innerJoin(topics, eq(topics.id, followed_topics.topic_id))
    .where(eq(followed_topics.user_id, user.id))
    .orderBy(desc(followed_topics.topic_id))
    .limit(most)
    .all()
  // May lack followed topics beyond the limit, but then the followed ones already fill the list up
  // to the slice's end.
  const known = idsOf(followed)
  const others = db
    .select(fields)
    .from(topics)
    .where(notInArray(topics.id, known))
    .orderBy(desc(topics.click_number), desc(topics.id))
    .limit(most)
    .all()
  return [...followed, ...others].slice(most - pagesize, most)
}

/** Following twice is following once. */
export function followTopics({ db, user }: Context, ids: number[]) {
  // Ids without a topic are skipped; it is refused only when none is left.
  const known = db.select({ topic_id: topics.id }).from(topics).where(inArray(topics.id, ids)).all()
  if (!known.length) throw new Refusal('这条说说没有话题')
  db.insert(followed_topics)
    .values(known.map(({ topic_id }) => ({ user_id: user.id, topic_id })))
    .onConflictDoNothing()
    .run()
}
