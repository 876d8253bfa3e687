import { and, desc, eq, gte, inArray, lt, or } from 'drizzle-orm'
import type { TopicRow } from '#contract/article'
import { topicRefusal } from '#contract/titles'
import { Refusal } from '../answer'
import { countUse } from '../limits'
import type { Context } from '../serve'
import { article_topics, articles, topics } from '../tables/articles'

/** More than anybody looks through while writing. */
const OFFERED = 30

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
  const named = and(gte(topics.title, title), lt(topics.title, `${title}\u{10ffff}`))
  const { id, click_number } = topics
  return db
    .select({ id, title: topics.title, click_number })
    .from(topics)
    .where(code === 'self' ? own : title ? named : undefined)
    .orderBy(...(code === 'self' ? [desc(id)] : [desc(click_number), desc(id)]))
    .limit(OFFERED)
    .all()
}

const findTopic = ({ db }: Context, title: string) =>
  db.select({ id: topics.id }).from(topics).where(eq(topics.title, title)).get()

function addTopic({ db, user }: Context, title: string) {
  countUse({ titles: user.id })
  return db.insert(topics).values({ title, user_id: user.id }).returning({ id: topics.id }).get()
}

function checkedTitle(typed: string) {
  const title = typed.trim()
  const refused = topicRefusal(title)
  if (refused) throw new Refusal(refused)
  return title
}

export function createTopic(context: Context, typed: string) {
  const title = checkedTitle(typed)
  if (findTopic(context, title)) throw new Refusal('这个话题已经有了，可以直接使用')
  addTopic(context, title)
}

/** The ids of the topics with these titles. Those that nobody has written about yet are created. */
export const idsOfTopics = (context: Context, titles: string[]) =>
  titles.map(checkedTitle).map((title) => (findTopic(context, title) ?? addTopic(context, title)).id)
