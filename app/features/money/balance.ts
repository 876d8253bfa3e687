import { direct } from '@/common/http'
import { ServerFailure } from '@/common/failures'
import { onMoneyNews } from '@/common/news'
import { useSession } from '@/common/session'
import { showToast } from '@/kit/messages'
import { computed, ref, watch } from 'vue'

const { userInfo } = useSession()
/** Unknown until the first answer. */
const account_money = ref<number>()
const balance = computed(() => account_money.value ?? 0)
const shownBalance = computed(() => account_money.value ?? '--')
watch(
  () => userInfo.value.waste_id,
  () => (account_money.value = undefined),
)

async function refreshBalance() {
  try {
    const { code, data } = await direct('ucenter/account', 'get', {})
    if (code === 1) account_money.value = Number(data.account_money)
    else showToast('获取用户账户数据异常!')
  } catch (failure) {
    if (!(failure instanceof ServerFailure)) throw failure
    showToast('请求接口异常-获取用户数据!')
  }
}

/**
 * The star coins of the user, the same wherever they show. Until the first `refreshBalance` they count as 0. While the
 * caller `needs` them they also follow what others change, such as by a gift.
 */
export function useBalance(needs?: () => boolean) {
  if (needs) onMoneyNews(() => needs() && refreshBalance())
  return { balance, shownBalance, refreshBalance }
}
