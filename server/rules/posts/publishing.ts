/*
 * Takes a post from raw input to a stored article. The text is cleaned and checked before anything
 * is inserted; the article comes first, since its topic links and the offer to minors need its id.
 */
import { inArray } from 'drizzle-orm'
import { type postCalls, LONGEST_POST } from '#contract/posts'
import type { Received } from '#contract/call'
import { htmlEncodeByRegExp, markupOf } from '#contract/escaped'
import { isBlank } from '#contract/titles'
import { Refusal } from '../../answer'
import { countUse } from '../../limits'
import { bucketPlaceOf } from '../../media/addresses'
import type { Context } from '../../serve'
import { article_topics, articles, topics } from '../../tables/posts'
import { cleanHtml } from '../richText'
import { offerToMinors } from '../youth'

type Post = Omit<Received<(typeof postCalls)['article/createsay']>, 'purchase_id'>

/** Puts a post of the user into the public feed and answers its id. */
export function publishPost(context: Context, { describe, pic, say_ids, ...post }: Post) {
  const { db, user, now, origin } = context
  // Counted before the cleaning, so texts refused further down count too.
  countUse({ formattedTexts: user.id })
  const { html, text } = cleanHtml(markupOf(describe))
  // Judged by the text left after cleaning: bare markup without pictures is refused, pictures
  // alone are enough.
  if (isBlank(text) && !pic.length) throw new Refusal('请输入内容!')
  if (text.length > LONGEST_POST) throw new Refusal(`内容太长，最多${LONGEST_POST}个字`)
  const placed = pic.map((media) => ({
    ...media,
    value: bucketPlaceOf(media.value, origin),
    toppic: bucketPlaceOf(media.toppic, origin),
    original: bucketPlaceOf(media.original, origin),
  }))
  // Comes after both refusals, so an empty or overlong post does not count as one.
  countUse({ posts: user.id })

  // `post` is spread first, so the fields set here win over anything sent under the same names.
  const { id } = db
    .insert(articles)
    .values({
      ...post,
      user_id: user.id,
      createtime: now,
      describe: htmlEncodeByRegExp(html),
      pic: placed,
    })
    .returning({ id: articles.id })
    .get()

  // Unknown ids drop out and repeated ones collapse: 3, 3 and 99 give one link if only topic 3
  // exists.
  const known = db.select({ topic_id: topics.id }).from(topics).where(inArray(topics.id, say_ids)).all()
  // Drizzle throws on an insert without values.
  if (known.length)
    db.insert(article_topics)
      .values(known.map(({ topic_id }) => ({ article_id: id, topic_id })))
      .run()
  offerToMinors(context, user, id)
  return id
}
