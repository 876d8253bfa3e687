import type { Account } from '#contract/money'
import { dataOrTell } from '@/common/failures'
import { $http } from '@/common/http'
import { onMoneyNews } from '@/common/news'
import { untilAnswered } from '@/common/untilAnswered'
import { ref } from 'vue'

/** The balances of the user and what belongs to them, as they are now. The user reads `refusal` when there are none. */
export function useAccount(refusal?: string) {
  const account = ref<Account>()
  const load = untilAnswered(async () => {
    account.value = (await dataOrTell($http('ucenter/account', 'get', {}), refusal)) ?? account.value
  })
  void load()
  onMoneyNews(load)
  return { account, load }
}
