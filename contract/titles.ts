/** In UTF-16 units. */
const LONGEST = 7

/** Whether there is nothing to see in a text: blanks, the empty braille pattern, and characters that only change others. */
export const isBlank = (text: string) => /^[\s\u2800\p{Default_Ignorable_Code_Point}]*$/u.test(text)

const turning = /[\u202A-\u202E\u2066-\u2069]/g
/** Without the characters that turn all that follows, also what others have written. Those that join emoji stay. */
export const withoutTurns = (text: string) => text.replace(turning, '')
export const turnsTexts = (text: string) => withoutTurns(text) !== text

/** Why a mood tag can't have this name. */
export function moodRefusal(title: string) {
  if (isBlank(title)) return '请输入合规标签名称!'
  if (title.length > LONGEST) return '标签名称最大长度7位!'
}

/** Why an interest can't have this name. */
export function interestRefusal(title: string) {
  if (isBlank(title) || title.length > LONGEST) return '兴趣名称填写不正确!'
}

/** In UTF-16 units. */
const LONGEST_TOPIC = 20

/** Why a topic of posts can't have this title. */
export function topicRefusal(title: string) {
  if (isBlank(title) || /[#@]/.test(title)) return '请输入话题名称！'
  if (title.length > LONGEST_TOPIC) return `话题名称最多${LONGEST_TOPIC}个字!`
}

/** Why a keyword or a series of videos can't have this name. */
export function videoLabelRefusal(name: string) {
  if (isBlank(name)) return '请输入关键字'
  if (name.length > LONGEST_TOPIC) return `名称最多${LONGEST_TOPIC}个字!`
}

/** The topics that a text marks, such as "#爬山# 周六出发", each once. A closing mark opens no other topic. */
export function topicsIn(text: string) {
  const terms = [...text.matchAll(/[#@]([^#@\n]+)[#@]/g)].map(([, term]) => term!)
  return [...new Set(terms.filter((term) => !topicRefusal(term)))]
}
