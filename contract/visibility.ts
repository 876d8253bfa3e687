/** Who may see a post: the values of `is_all`. */
export const Visibility = {
  everybody: 1,
  /** Only on the author's own page. */
  home: 2,
  /** Neither follows the other. */
  strangers: 3,
  /** One follows the other. */
  related: 4,
  /** Only in the square's categories. */
  categories: 5,
  /** Everywhere but in the square's categories. */
  elsewhere: 6,
  author: 7,
} as const

interface Viewer {
  waste_id: number
  cares: number[]
}

interface Post {
  waste_id: number
  is_all: number
  user?: { cares: number[] }
}

/** What decides beside the post: whether viewer and author are related, and whether a category is shown. */
type Rule = (related: boolean, inCategory: boolean) => boolean

const works: Record<number, Rule> = {
  [Visibility.everybody]: () => true,
  [Visibility.strangers]: (related) => !related,
  [Visibility.related]: (related) => related,
  [Visibility.categories]: (_, inCategory) => inCategory,
  [Visibility.elsewhere]: () => true,
}
const feed: typeof works = { ...works, [Visibility.elsewhere]: (_, inCategory) => !inCategory }

const by =
  (rules: typeof works) =>
  (post: Post, viewer: Viewer, type?: number): boolean => {
    const related = viewer.cares.includes(post.waste_id) || !!post.user?.cares.includes(viewer.waste_id)
    return rules[post.is_all]?.(related, type === 1 || type === 2) ?? false
  }

/** Whether a post shows among its author's works. `type` is the square's sub-tab, if the square shows them. */
export const showsInWorks = by(works)
/** Whether a post shows in the feed of the square's sub-tab `type`. */
export const showsInFeed = by(feed)
