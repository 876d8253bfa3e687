/*
 * Puts the gift catalogue into its table, one row for each entry. The name serves as id and as the
 * base of both file names, so it must be unique across all classes; other seeds refer to gifts by
 * it.
 */
import type { Work } from '../database'
import { gifts } from '../tables/gifts'

/** By `classify`: name of picture and animation, title, star coins for one, and a greeting's first number. */
const catalogue: Record<number, [name: string, title: string, price: number, buy_number?: number][]> = {
  0: [
    ['microphone', '点歌麦克风', 10],
    ['coffee', '下午茶', 20],
    ['diamond', '钻石', 50],
  ],
  1: [
    ['star', '小星星', 0.1],
    ['rose', '玫瑰', 1],
    ['lollipop', '棒棒糖', 2],
    ['kiss', '么么哒', 5.2],
    ['beer', '干杯', 6.6],
    ['heart', '真心', 10],
    ['balloon', '告白气球', 13.14],
    ['cake', '生日蛋糕', 18.8],
    ['bear', '抱抱熊', 30],
    ['fireworks', '烟花', 52],
    ['ring', '钻戒', 99],
    ['car', '跑车', 188],
    ['crown', '皇冠', 288],
    ['yacht', '游艇', 520],
    ['rocket', '火箭', 666],
    ['castle', '梦幻城堡', 1314],
  ],
  2: [
    ['letter', '小情书', 1, 5],
    ['tea', '奶茶', 3, 1],
    ['bouquet', '花束', 6, 1],
  ],
  10: [
    ['carousel', '旋转木马', 5],
    ['unicorn', '独角兽', 8],
  ],
}

export function seedGifts({ db }: Work) {
  // Object keys come back as strings, hence the `Number` below. `position` starts at 0 again in
  // each class. Prices are stored in whole cents: 13.14 becomes 1314. `buy_number` is undefined
  // except in class 2.
  for (const [classify, rows] of Object.entries(catalogue))
    for (const [position, [name, title, price, buy_number]] of rows.entries())
      db.insert(gifts)
        .values({
          gift_id: name,
          classify: Number(classify),
          position,
          title,
          price: Math.round(price * 100),
          buy_number,
          image: `${name}.webp`,
          animation: `${name}.svga`,
        })
        .run()
}
