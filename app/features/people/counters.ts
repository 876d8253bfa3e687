import type { CareData } from '#contract/people'
import { $http } from '@/common/http'
import { untilAnswered } from '@/common/untilAnswered'
import { showToast } from '@/kit/messages'
import { shallowRef } from 'vue'

/** The counters of a user, as the page at `current_url` shows them. */
export function useCounters(waste_id: number, current_url: string) {
  const careData = shallowRef<CareData>()

  const loadCounters = untilAnswered(async () => {
    const { code, data } = await $http('ucenter/userview', 'get', { waste_id, current_url })
    if (code === 1) careData.value = data
    else showToast('获取账号数据异常')
  })
  return { careData, loadCounters }
}
