import { and, eq } from 'drizzle-orm'
import { commentCalls } from '#contract/comment'
import { accepted, Refusal } from '../answer'
import { countUse } from '../limits'
import { placeOf } from '../media/addresses'
import { comment as write, commentsOn, countComments, expectCommented } from '../rules/comments'
import { expectMessage } from '../rules/mapTalk'
import { once } from '../rules/money/purchases'
import { serve } from '../serve'
import { comment_likes, comments } from '../tables/comments'

export const comment = serve(commentCalls, {
  'comment/clist': (context, { article_id, use_type }) => {
    const article = expectCommented(context, use_type, article_id)
    const all = countComments(context.db, use_type, article_id)
    return accepted('', commentsOn(context, use_type, article_id), { article, all })
  },

  'comment/maplist': (context, { article_id, use_type }) => {
    const article = expectMessage(context, article_id)
    const all = countComments(context.db, use_type, article_id)
    return accepted('', commentsOn(context, use_type, article_id), { article, all })
  },

  'comment/add': (context, { purchase_id, images, ...written }) =>
    once(context, purchase_id, () => {
      countUse({ comments: context.user.id })
      return write(context, { ...written, images: placeOf(images, context.origin) })
    }),

  'comment/thumbs': (context, { comment_id, type }) => {
    const { db, user, now } = context
    const liked = db.select().from(comments).where(eq(comments.id, comment_id)).get()
    if (!liked) throw new Refusal('这条评论已被删除')
    expectCommented(context, liked.use_type, liked.target_id)
    if (type === 'add')
      db.insert(comment_likes)
        .values({ comment_id, user_id: user.id, created_at: now })
        .onConflictDoNothing()
        .run()
    else
      db.delete(comment_likes)
        .where(and(eq(comment_likes.comment_id, comment_id), eq(comment_likes.user_id, user.id)))
        .run()
  },

  'comment/del': ({ db, user }, { id }) => {
    const own = and(eq(comments.id, id), eq(comments.user_id, user.id))
    if (!db.delete(comments).where(own).run().changes) throw new Refusal('这条评论已被删除')
  },
})
