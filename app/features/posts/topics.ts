import type { Topic } from '#contract/posts'
import { dataOrTell } from '@/common/failures'
import { $http } from '@/common/http'
import { untilAnswered } from '@/common/untilAnswered'
import { shallowRef } from 'vue'

/** The few topics that pages offer as chips. */
export function useTopics() {
  const topicData = shallowRef<Topic[]>([])
  const loadTopics = untilAnswered(async () => {
    const answer = await dataOrTell($http('article/gettopic', 'get', { page: 1, pagesize: 6 }))
    if (answer) topicData.value = answer.data
  })
  return { topicData, loadTopics }
}
