/** In UTF-16 units. */
const LONGEST = 7

/** Why a mood tag can't have this name. */
export function moodRefusal(title: string) {
  if (!title) return '请输入合规标签名称!'
  if (title.length > LONGEST) return '标签名称最大长度7位!'
}

/** Why an interest can't have this name. */
export function interestRefusal(title: string) {
  if (!title || title.length > LONGEST) return '兴趣名称填写不正确!'
}
