import { hasUnsupportedSymbol } from '#contract/symbols'
import { showToast } from '@/kit/messages'

/** Tells the user when a text can't be sent for its symbols. */
export function refusesSymbols(text: string) {
  if (!hasUnsupportedSymbol(text)) return false
  showToast('不支持特殊字符:因有太多特殊字符不能全部支持,所以推荐使用支持的表情!', { duration: 2000 })
  return true
}
