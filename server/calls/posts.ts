import { and, eq, sql } from 'drizzle-orm'
import { postCalls } from '#contract/posts'
import { accepted, Refusal } from '../answer'
import { idsOf } from '../queries'
import { mayRead } from '../rules/posts/posts'
import { pageForMinors, squarePage, topicPage } from '../rules/posts/feed'
import { publishPost } from '../rules/posts/publishing'
import { forgetReactions } from '../rules/reactions'
import {
  countView,
  createTopic,
  followTopics,
  idsOfTopics,
  topicOf,
  topicsOnOffer,
  topicsToChoose,
} from '../rules/posts/topics'
import { once } from '../rules/money/purchases'
import { serve } from '../serve'
import { articles } from '../tables/posts'

export const posts = serve(postCalls, {
  'article/square': squarePage,
  'article/youngsquare': pageForMinors,
  'article/gettopic': (context, paging) => ({ data: topicsOnOffer(context, paging) }),

  'article/topic': (context, { id }) => topicOf(context, id),

  'article/topiclist': (context, { id, ...paging }) => {
    if (paging.page === 1) countView(context, id)
    return topicPage(context, id, paging)
  },

  'article/carecates': (context, { cates }) => {
    followTopics(context, idsOf(cates))
    return accepted('已关注话题')
  },

  'article/catelist': (context, wanted) => ({ data: topicsToChoose(context, wanted) }),

  'article/createcate': (context, { title }) => {
    createTopic(context, title)
    return accepted('创建成功')
  },

  'article/sayids': (context, { talks }) => idsOfTopics(context, talks).join(','),

  'article/createsay': (context, { purchase_id, ...post }) => {
    once(context, purchase_id, () => publishPost(context, post))
    return accepted('发布成功')
  },

  'article/delarticle': ({ db, user }, { article_id }) => {
    const own = and(eq(articles.id, article_id), eq(articles.user_id, user.id))
    if (!db.delete(articles).where(own).run().changes) throw new Refusal('内容不存在或已被删除')
    forgetReactions(db, 'post', article_id)
    return accepted('删除成功')
  },

  'article/wechatshare': ({ db, user }, { aid }) => {
    // The share code is no post.
    if (aid === '') return
    if (!mayRead(db, user, aid)) throw new Refusal('内容不存在或已被删除')
    db.update(articles)
      .set({ share_number: sql`${articles.share_number} + 1` })
      .where(eq(articles.id, aid))
      .run()
  },
})
