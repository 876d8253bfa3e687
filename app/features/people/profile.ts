import type { Article } from '#contract/posts'
import type { Profile } from '#contract/people'
import { dataOrTell } from '@/common/failures'
import { $http } from '@/common/http'
import { useWorks, type Work } from '@/features/works/works'
import { reactive, ref } from 'vue'
import { useCounters } from './counters'

export type UserProfile = ReturnType<typeof useProfile>

/** A user with their counters and works, for `UserProfile.vue`. `mark` tells which of the works show, if not all. */
export function useProfile(waste_id: number, mark?: (articles: Article[]) => Work[]) {
  const ta_userinfo = ref<Profile>()
  const { careData, loadCounters } = useCounters(waste_id, '/pages/user/viewuser')
  const works = useWorks(getInit, mark)
  /** Why the server shows nobody: the user doesn't exist, or no longer. Asking again can't help. */
  const refusal = ref('')

  async function getInit(page: number) {
    const asked = $http('ucenter/viewother', 'get', { waste_id, page, pagesize: 9 })
    const data = await dataOrTell(asked)
    refusal.value = data ? '' : (await asked).msg
    if (!data) return
    ta_userinfo.value = data.user_info
    void loadCounters()
    return data.works
  }

  return reactive({ ta_userinfo, refusal, careData, works })
}
