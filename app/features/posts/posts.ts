import type { Article } from '#contract/posts'
import type { PagedData } from '#contract/call'
import { showsInFeed } from '#contract/visibility'
import { usePagedRows } from '@/common/pagedRows'
import { useSession } from '@/common/session'
import { shallowReactive } from 'vue'
import type { Work } from '@/features/works/works'

/** A post in a feed, with what only the screen knows. */
export interface Post extends Work {
  /** The whole of its text shows. */
  unfolded: boolean
  /** The user has just shared it. */
  shared: boolean
}

/** The posts of a feed, page by page. `typeOf` tells the sub-tab of the square whose rules say which of them show. */
export function usePosts(
  load: (page: number, total: number) => Promise<PagedData<Article> | undefined>,
  typeOf: () => number,
) {
  const { userInfo } = useSession()
  const postOf = (article: Article): Post =>
    // Its counters change while it is on the screen.
    shallowReactive({
      ...article,
      allow_show: showsInFeed(article, userInfo.value, typeOf()),
      unfolded: false,
      shared: false,
    })
  return usePagedRows(
    async (page, total) => {
      const answer = await load(page, total)
      return answer && { total: answer.total, data: answer.data.map(postOf) }
    },
    ({ id }) => id,
  )
}

export type Posts = ReturnType<typeof usePosts>

/** What the cards of a list show beside what all do. */
export interface Look {
  /** The post's topics in the place of its author's name, and a button that follows them. */
  topics?: true
  /** The badge of the author's level. */
  level?: true
  /** How many gifts the post has got. */
  gifts?: true
  /** What recommends the posts, in the place of their authors' names. Each is told as recommended just now. */
  origin?: string
  /** At the foot only who has commented, and the counters. */
  summary?: true
  /** How much of the text shows until the user unfolds it, in rpx; 120 without one. */
  fold?: number
  /** A tap on the text opens the post, and one on its author does nothing. */
  opens?: true
}
