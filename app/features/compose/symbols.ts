import { showToast } from '@/kit/messages'

/** The systems' own emoji and what they draw like one: not every phone has them. */
const unsupported =
  /[\u{1F000}-\u{1FBFF}\u2122-\u2B55\u3030\u303D\u00A9\u00AE]|[\u203C-\u3299]\uFE0F|[\d#]\u20E3|[\d*#]\uFE0F\u20E3/u

export const hasUnsupportedSymbol = (text: string) => unsupported.test(text)

/** Tells the user when a text can't be sent for its symbols. */
export function refusesSymbols(text: string) {
  if (!hasUnsupportedSymbol(text)) return false
  showToast('不支持特殊字符:因有太多特殊字符不能全部支持,所以推荐使用支持的表情!', { duration: 2000 })
  return true
}
