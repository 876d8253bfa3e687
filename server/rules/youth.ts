import { randomInt } from 'node:crypto'
import { and, eq, inArray, isNull } from 'drizzle-orm'
import { htmlDecodeByRegExp } from '#contract/escaped'
import { Visibility } from '#contract/visibility'
import { Refusal } from '../answer'
import type { Database, Work } from '../database'
import { countUse, forgiveAll, forgiveUse } from '../limits'
import type { Context } from '../serve'
import { article_topics, articles, topics } from '../tables/posts'
import type { PendingDecision } from '../tables/decisions'
import { type User, users } from '../tables/users'
import { askOperator } from './operator'
import { decipher, encipher } from './account/passwords'
import { tellOfYouthMode } from './push'
import { cleanHtml } from './richText'
import { leaveRooms } from './room/roomPeople'
import { endTalkOf } from './voiceCalls/calling'

/** Whether this is the user's password. Whoever tries many has to wait. */
function isPasswordOf({ id, sets }: User, password?: string) {
  const guess = { youngGuesses: id }
  countUse(guess)
  const isRight = !!password && password === decipher(sets.young_password ?? '')
  if (isRight) forgiveUse(guess)
  return isRight
}

function save({ db, user }: Pick<Context, 'db' | 'user'>, young_type: number, young_password: string) {
  db.update(users)
    .set({ young_type, sets: { ...user.sets, young_password } })
    .where(eq(users.id, user.id))
    .run()
}

/** Switches youth mode on, under a password of four digits. It ends what goes on with strangers on any phone. */
export function startYouthMode(context: Context, value: string) {
  const password = decipher(value) ?? ''
  if (!/^\d{4}$/.test(password)) throw new Refusal('密码输入不是数字')
  // Nobody gets out by choosing a new password. The phone may ask again when an answer was lost.
  if (context.user.young_type && !isPasswordOf(context.user, password))
    throw new Refusal('青少年模式已经开启了')
  save(context, 1, value)
  endTalkOf(context, context.user)
  leaveRooms(context, context.user)
  tellOfYouthMode(context, context.user)
}

export function endYouthMode(context: Context, value: string) {
  if (!context.user.young_type) return
  if (!isPasswordOf(context.user, decipher(value))) throw new Refusal('保护密码输入不正确')
  save(context, 0, '')
  tellOfYouthMode(context, context.user)
}

/** Makes a new password for somebody who has forgotten the old one, and answers it. */
export function renewYouthPassword(db: Database, user: User) {
  if (!user.young_type) throw new Refusal('This user is not in youth mode.')
  const password = String(randomInt(10_000)).padStart(4, '0')
  save({ db, user }, 1, encipher(password))
  forgiveAll({ youngGuesses: user.id })
  return password
}

/** Posts that everybody may see, under topics of the service, may suit minors. An operator decides. */
export function offerToMinors(work: Work, user: User, id: number) {
  const offered = work.db
    .select({ describe: articles.describe, pic: articles.pic })
    .from(articles)
    .innerJoin(article_topics, eq(article_topics.article_id, articles.id))
    .innerJoin(topics, and(eq(topics.id, article_topics.topic_id), isNull(topics.user_id)))
    .where(and(eq(articles.id, id), inArray(articles.is_all, [Visibility.everybody, Visibility.elsewhere])))
    .get()
  if (offered) askOperator(work, { kind: 'post_for_minors', user_id: user.id, target_id: id })
}

export const postCheck = {
  title: 'Post that may suit minors',
  accepting: 'show it in youth mode too',
  show(db: Database, { target_id }: PendingDecision) {
    const post = db.select().from(articles).where(eq(articles.id, target_id!)).get()
    if (!post) return { lines: ['这条说说已被删除'], pictures: [] }
    const files = (type: string) => post.pic.filter((item) => item.type === type).map(({ value }) => value)
    const { text } = cleanHtml(htmlDecodeByRegExp(post.describe))
    return { lines: [text], pictures: files('img'), sounds: files('audio'), videos: files('video') }
  },
  decide({ db }: Work, { target_id }: PendingDecision, for_minors: boolean) {
    db.update(articles).set({ for_minors }).where(eq(articles.id, target_id!)).run()
  },
}
