import { direct } from '@/common/http'
import { ServerFailure } from '@/common/failures'
import { showToast } from '@/kit/messages'
import { ref } from 'vue'

/** The star coins of the user; 0 until the first `refreshBalance`. */
export function useBalance() {
  const balance = ref(0)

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
  return { balance, refreshBalance }
}
