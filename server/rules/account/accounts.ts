import { randomBytes, randomInt } from 'node:crypto'
import { eq, gt, max, or, type SQL, sql } from 'drizzle-orm'
import type { LetterUser } from '#contract/letter'
import { NoticeKind } from '#contract/notice'
import { Refusal } from '../../answer'
import type { Database, Work } from '../../database'
import { countOf, prepared } from '../../queries'
import { type User, users } from '../../tables/users'
import { notify } from '../notices'

/** A new account is one of these until its user says otherwise; the last value is the number of its picture. */
const pets = [
  ['爱笑的橘猫', 41],
  ['慢悠悠的熊猫', 42],
  ['好奇的兔子', 43],
  ['早起的狐狸', 44],
  ['爱散步的小狗', 45],
  ['会唱歌的小熊', 46],
] as const

const welcome = '欢迎来到Wenlo交友！完善一下资料，去广场看看大家的故事，再和喜欢的人打个招呼吧。'

/** The account that customers chat with. The app's settings name its number. */
export const SERVICE = 100_000

type NewUser = Partial<typeof users.$inferInsert>

/** Makes an account; what isn't given gets a friendly first value. */
export function createUser(work: Work, given: NewUser = {}): User {
  const { db, now } = work
  const waste_id = given.waste_id ?? freeNumber(db)
  // One after the other, so that two who come together differ.
  const { newest } = db
    .select({ newest: max(users.id) })
    .from(users)
    .get()!
  const [nickname, picture] = pets[(newest ?? 0) % pets.length]!
  const user = db
    .insert(users)
    .values({
      nickname,
      avatar: `avatar/${picture}.jpg`,
      openid: randomBytes(16).toString('hex'),
      created_at: now,
      ...given,
      waste_id,
    })
    .returning()
    .get()
  notify(work, user.id, { classify: NoticeKind.system, memo: welcome })
  return user
}

/** Public numbers don't tell how many accounts there are. */
function freeNumber(db: Database): number {
  const waste_id = randomInt(100_000, 100_000_000)
  return countOf(db, users, eq(users.waste_id, waste_id)) ? freeNumber(db) : waste_id
}

type Named = Pick<User, 'waste_id' | 'nickname' | 'nickname_wechat'>

/** The name that others see. Somebody who came through WeChat may have no other one yet. */
export const nameOf = ({ waste_id, nickname, nickname_wechat }: Named) =>
  nickname || nickname_wechat || `用户_${waste_id}`

/** A user as lists and chats name them. */
export const person = (user: Named & Pick<User, 'avatar'>): LetterUser => ({
  waste_id: user.waste_id,
  nickname: nameOf(user),
  avatar: user.avatar,
})

/** What notices call somebody. A name is chosen freely, and strangers' words don't reach a reader in youth mode. */
export const nameFor = (reader: User, { waste_id, nickname }: LetterUser) =>
  reader.young_type && waste_id !== SERVICE ? '有人' : nickname

/** The same name in a query on `users`. */
export const shownName = sql<string>`iif(${users.nickname} = '', ${users.nickname_wechat}, ${users.nickname})`

/** In a query on `users`: whether a search for a number or a part of the name finds them. All are found without one. */
export const isNamed = (keywords: string) =>
  keywords
    ? or(
        gt(sql`instr(lower(${shownName}), lower(${keywords}))`, 0),
        eq(users.waste_id, Number(keywords) || 0),
      )
    : undefined

const byId = prepared(['id'], (db, { id }) => db.select().from(users).where(eq(users.id, id)))

/** Whom a table names by the internal number. Closed accounts stay there. */
export const userById = (db: Database, id: number) => byId(db, { id })!

const findUser = (db: Database, where: SQL) => db.select().from(users).where(where).get()

const holder = prepared(['waste_id'], (db, { waste_id }) =>
  db.select().from(users).where(eq(users.waste_id, waste_id)),
)

/** Whoever has a number, or had it until the account was closed. */
export const holderOf = (db: Database, waste_id: number) => holder(db, { waste_id })

/** Closed accounts are nobody's any more. */
export function userByNumber(db: Database, waste_id: number) {
  const user = holderOf(db, waste_id)
  return user?.closed_at ? undefined : user
}

/** The same for a number that a call names: without such a user there is nothing to do. */
export function expectUser(db: Database, waste_id: number) {
  const user = userByNumber(db, waste_id)
  if (!user) throw new Refusal('该用户不存在')
  return user
}

/** Phones name their user in some fields. The token says who it is. */
export function expectSelf({ user }: { user: User }, id: number, openid = user.openid) {
  if (id !== user.id || openid !== user.openid) throw new Refusal('登录信息已变化，请重新登录')
}

export const userByMobile = (db: Database, mobile: string) => findUser(db, eq(users.mobile, mobile))
export const userByOpenid = (db: Database, openid: string) => findUser(db, eq(users.openid, openid))

/** `account` is a phone number or a user name. A name that looks like somebody's number can't hide them. */
export const userByAccount = (db: Database, account: string) =>
  userByMobile(db, account) ?? findUser(db, eq(users.username, account))
