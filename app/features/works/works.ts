import type { Article } from '#contract/posts'
import type { WorksData } from '#contract/people'
import { showsInWorks } from '#contract/visibility'
import { $http } from '@/common/http'
import { usePagedRows } from '@/common/pagedRows'
import { useSession } from '@/common/session'
import { showToast } from '@/kit/messages'
import { createEventHook } from '@vueuse/core'
import { reactive, ref } from 'vue'

/** A post in a list. Hidden ones keep their place, since the server counts them. */
export interface Work extends Article {
  allow_show: boolean
}

/** Marks the works of another user that the own user may see now. */
export function markShown(articles: Article[], type?: number): Work[] {
  const viewer = useSession().userInfo.value
  return articles.map((article) => ({ ...article, allow_show: showsInWorks(article, viewer, type) }))
}

const markAllShown = (articles: Article[]): Work[] =>
  articles.map((article) => ({ ...article, allow_show: true }))

/** The user has deleted a work, which other pages may still show. */
const deletion = createEventHook()
export const onWorkDeleted = deletion.on

export type Works = ReturnType<typeof useWorks>

/**
 * The works of a user in columns, one of them shown. `load` fetches a page of all columns; `mark` tells which
 * of the posts show.
 */
export function useWorks(load: (page: number) => Promise<WorksData | undefined>, mark = markAllShown) {
  const worksData = ref<WorksData>([])
  const worksCurrent = ref(0)
  const { rows, more, restart, refresh, loading, complete, failed } = usePagedRows<Work>(
    async (page) => {
      const works = await load(page)
      const column = works?.[worksCurrent.value]
      if (!column) return
      worksData.value = works
      return { total: column.number, data: mark(column.release.data) }
    },
    ({ id }) => id,
  )

  async function changeColumn(index: number) {
    worksCurrent.value = index
    await restart()
  }

  async function delArticle(article_id: number) {
    const { msg } = await $http('article/delarticle', 'get', { article_id })
    showToast(msg)
    void deletion.trigger()
    // What is refused may be gone already: another phone has deleted it, or an earlier answer got lost.
    await refresh()
  }

  return reactive({
    worksData,
    worksCurrent,
    rows,
    loading,
    complete,
    failed,
    more,
    refresh,
    changeColumn,
    delArticle,
  })
}
