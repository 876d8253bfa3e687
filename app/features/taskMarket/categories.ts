import { type TaskCategory, taskCategories } from '#contract/taskMarket'
import { $http } from '@/common/http'
import { untilAnswered } from '@/common/untilAnswered'
import { computed, shallowRef } from 'vue'

const told = shallowRef<TaskCategory[]>()

/**
 * The categories of tasks, which all pages share: those that ship with the app until `load` has got the server's own.
 */
export const categories = computed(() => told.value ?? taskCategories)

/** Whether the server has told its categories. */
export const categoriesLoaded = computed(() => told.value !== undefined)

/** To be called by each page that names categories: `const loadCategories = useCategories()`. */
export const useCategories = () =>
  untilAnswered(async () => {
    const { code, data } = await $http('task/categorylist', 'post', {})
    if (code === 1) told.value = data.data
  })
