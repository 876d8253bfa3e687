import type { Work } from '../database'
import { createUser } from '../rules/accounts'
import { hashPassword } from '../rules/passwords'

/** All sample accounts have this password. Their user names are in the first column. */
const password = 'wenlo2026'

const FEMALE = 1
const MALE = 2

const people = [
  ['linxiaoxi', '林小溪', FEMALE, 1, '13800000001'],
  ['azhou', '阿舟在路上', MALE, 4, '13800000002'],
  ['miantuan', '棉花团子', FEMALE, 11, '13800000003'],
  ['chenmo', '沉默的鼓手', MALE, 8, '13800000004'],
  ['tangtang', '糖糖爱唱歌', FEMALE, 7, '13800000005'],
  ['laowu', '老吴的茶馆', MALE, 34, '13800000006'],
  ['xiayu', '夏天下雨了', FEMALE, 31, '13800000007'],
  ['dalei', '大雷打篮球', MALE, 18, '13800000008'],
  ['nannan', '喃喃读诗', FEMALE, 29, '13800000009'],
  ['yifan', '一帆风顺', MALE, 26, '13800000010'],
  ['guoguo', '果果不吃辣', FEMALE, 19, '13800000011'],
  ['muzi', '木子修相机', MALE, 36, '13800000012'],
] as const

export function seedPeople({ db, now }: Work) {
  for (const [i, [username, nickname, gender, picture, mobile]] of people.entries())
    createUser(db, now, {
      waste_id: 100_001 + i,
      username,
      nickname,
      gender,
      avatar: `avatar/${picture}.jpg`,
      mobile,
      password_hash: hashPassword(password),
    })
}
