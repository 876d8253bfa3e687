import { direct } from '@/common/http'
import { ServerFailure } from '@/common/failures'
import { useSession } from '@/common/session'
import { showToast } from '@/kit/messages'
import { ref, watch } from 'vue'

const { userInfo } = useSession()
const balance = ref(0)
watch(
  () => userInfo.value.waste_id,
  () => (balance.value = 0),
)

async function refreshBalance() {
  try {
    const { code, data } = await direct('ucenter/account', 'get', {})
    if (code === 1) balance.value = Number(data.account_money)
    else showToast('获取用户账户数据异常!')
  } catch (failure) {
    if (!(failure instanceof ServerFailure)) throw failure
    showToast('请求接口异常-获取用户数据!')
  }
}

/** The star coins of the user, the same wherever they show; 0 until the first `refreshBalance`. */
export const useBalance = () => ({ balance, refreshBalance })
