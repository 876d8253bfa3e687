/** In UTF-16 units. */
const LONGEST = 7

/** Whether there is nothing to see in a text: blanks, and characters that only change others. */
export const isBlank = (text: string) => /^[\s\p{Default_Ignorable_Code_Point}]*$/u.test(text)

/** Why a mood tag can't have this name. */
export function moodRefusal(title: string) {
  if (isBlank(title)) return '请输入合规标签名称!'
  if (title.length > LONGEST) return '标签名称最大长度7位!'
}

/** Why an interest can't have this name. */
export function interestRefusal(title: string) {
  if (isBlank(title) || title.length > LONGEST) return '兴趣名称填写不正确!'
}
