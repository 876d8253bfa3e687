import { showToast } from '@/kit/messages'

/** A parameter that a page can't do without. Tells the user when there is none, and answers an empty text. */
export function neededParameter(value = '') {
  if (value && value !== 'undefined') return value
  showToast('缺少参数,请重试!')
  return ''
}
