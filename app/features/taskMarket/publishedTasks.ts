import { $http } from '@/common/http'
import { onMatterNews } from '@/common/news'
import { usePagedRows } from '@/common/pagedRows'
import { onPullDown } from '@/kit/pages'
import { computed, ref } from 'vue'
import { categories, useCategories } from './categories'

/** `code` is what the server calls the order. */
export const sortTabs = [
  { name: '默认排序', code: 'default' },
  { name: '最新发布', code: 'createtime' },
  { name: '佣金最高', code: 'money' },
] as const

/** The published tasks of a category, for a page that draws them inside `<TaskHall>`. */
export function usePublishedTasks() {
  const init = useCategories()
  const tabs = computed(() => [{ id: 0, name: '全部' }, ...categories.value])
  const current = ref(0)
  const sortCurrent = ref(0)

  const list = usePagedRows(getPageData, ({ task_code }) => task_code)

  async function getPageData(page: number, total: number) {
    const category_id = tabs.value[current.value]?.id ?? 0
    const orderby = sortTabs[sortCurrent.value]!.code
    const wanted = { page, pagesize: 10, total, category_id, orderby }
    const { code, data } = await $http('task/tasklist', 'post', wanted)
    if (code === 1) return data
  }

  void init()
  onPullDown(list.refresh)
  onMatterNews(list.refresh)

  return { tabs, current, sortCurrent, list }
}
