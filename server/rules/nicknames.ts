import { randomInt } from 'node:crypto'

const manners =
  '爱笑的 早起的 慢悠悠的 不加糖的 看海的 追风的 发呆的 会做饭的 迷路的 攒星星的 听雨的 晒太阳的'.split(' ')

/** Who a suggested name is about, by gender: anybody may be one of the first. */
const beings = [
  '橘猫 海豚 柠檬 云朵 小行星 松鼠 企鹅 蒲公英 热可可 信天翁',
  '铃兰 小鹿 月牙 桃子 蝴蝶 奶盖',
  '鲸鱼 灰狼 船长 山风 鼓手 北极熊',
].map((names) => names.split(' '))

const oneOf = (list: string[]) => list[randomInt(list.length)]!

export function suggestNames(gender: number) {
  const fitting = [...beings[0]!, ...(gender ? beings[gender]! : [])]
  const names = new Set<string>()
  while (names.size < 12) names.add(oneOf(manners) + oneOf(fitting))
  return [...names]
}
