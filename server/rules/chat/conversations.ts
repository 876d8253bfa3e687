import { and, eq, lt, or, type Placeholder, sql } from 'drizzle-orm'
import type { ChatSettings, CrowdInfo } from '#contract/conversations'
import { Refusal } from '../../answer'
import type { Database, Work } from '../../database'
import { countUse } from '../../limits'
import { countOf, prepared } from '../../queries'
import { blocks } from '../../tables/blocks'
import { conversations, type Member, members } from '../../tables/conversations'
import { crowds } from '../../tables/groups'
import { letters } from '../../tables/letters'
import { type User, users } from '../../tables/users'
import { holderOf } from '../account/accounts'
import { doesFollow } from '../people/follows'

/** What two users have in common before they have a conversation: "3:17". */
export const pairOf = (one: Pick<User, 'id'>, other: Pick<User, 'id'>) =>
  [one.id, other.id].sort((a, b) => a - b).join(':')

/** Whom one can have a chat with. Letters outlive the account that has written them. */
export const peerByNumber = holderOf

const byPair = prepared(['pair'], (db, { pair }) =>
  db.select().from(conversations).where(eq(conversations.pair, pair)),
)

/** The conversation of two users, if they have ever written to each other. */
export const conversationOf = (db: Database, one: User, other: User) =>
  byPair(db, { pair: pairOf(one, other) })?.session_code

/** Where a letter goes. */
export interface Talk {
  session_code: number
  /** Its receiver; nobody in a group. */
  other?: User
}

/** Opens the only conversation that a user will ever have with another. */
export function openConversation({ db, now }: Work, one: User, other: User): Talk {
  if (one.id === other.id) throw new Refusal('不能给自己发消息')
  const known = conversationOf(db, one, other)
  if (known) return { session_code: known, other }
  const { session_code } = db
    .insert(conversations)
    .values({ pair: pairOf(one, other), created_at: now })
    .returning()
    .get()
  db.insert(members)
    .values([one, other].map(({ id }) => ({ session_code, user_id: id })))
    .run()
  return { session_code, other }
}

/** Counts those among others whom a user neither follows nor has ever talked to: nobody begins to talk to thousands. */
export function countApproaches(db: Database, user: User, others: User[]) {
  const strangers = others.filter((other) => !conversationOf(db, user, other) && !doesFollow(db, user, other))
  if (strangers.length) countUse({ approaches: user.id }, strangers.length)
}

const findAnswer = prepared(['session_code', 'from'], (db, { session_code, from }) =>
  db
    .select({ id: letters.id })
    .from(letters)
    // The plus sign keeps SQLite from going through all that the other one has ever written to anybody.
    .where(and(eq(letters.session_code, session_code), eq(sql`+${letters.initiate_id}`, from)))
    .limit(1),
)

/** Opens a conversation for a user who writes first. */
export function approach(work: Work, user: User, other: User) {
  countApproaches(work.db, user, [other])
  const talk = openConversation(work, user, other)
  if (!findAnswer(work.db, { session_code: talk.session_code, from: other.id }))
    countUse({ unanswered: `${user.id} ${other.id}` })
  return talk
}

const isMember = (user_id: number | Placeholder, session_code: number | Placeholder) =>
  and(eq(members.session_code, session_code), eq(members.user_id, user_id))

const findMember = prepared(['user_id', 'session_code'], (db, { user_id, session_code }) =>
  db.select().from(members).where(isMember(user_id, session_code)),
)

export const isMemberOf = (db: Database, { id: user_id }: User, session_code: number) =>
  findMember(db, { user_id, session_code }) !== undefined

/** Who takes part in a conversation or, with the id of a letter, who has that letter in their history. */
export function memberIds(db: Database, session_code: number, letter?: number) {
  const among = and(
    eq(members.session_code, session_code),
    letter
      ? or(
          lt(members.emptied_up_to, letter),
          sql`${letter} in (select value from json_each(${members.kept}))`,
        )
      : undefined,
  )
  const rows = db.select({ user_id: members.user_id }).from(members).where(among).all()
  return new Set(rows.map(({ user_id }) => user_id))
}

/** What a user has settled for a conversation; refuses conversations of others. */
export function membership(
  db: Database,
  user: Pick<User, 'id'>,
  session_code: number,
  refusal = '聊天不存在',
) {
  const member = findMember(db, { user_id: user.id, session_code })
  if (!member) throw new Refusal(refusal)
  return member
}

type Settled = Partial<Omit<Member, 'session_code' | 'user_id'>>

export function changeMember(db: Database, { session_code, user_id }: Member, settled: Settled) {
  db.update(members).set(settled).where(isMember(user_id, session_code)).run()
}

/** The group that a conversation is, if it is one. */
export const findGroup = prepared(['session_code'], (db, { session_code }) =>
  db.select().from(crowds).where(eq(crowds.session_code, session_code)),
)

/** A group as the lists and pages of conversations name it. */
export function groupInfo(db: Database, session_code: number): CrowdInfo | undefined {
  const crowd = findGroup(db, { session_code })
  if (!crowd) return
  const { crowd_name, crowd_logo, crowd_labels, crowd_describe } = crowd
  const crowd_user_number = countOf(db, members, eq(members.session_code, session_code))
  return { crowd_name, crowd_logo, crowd_labels, crowd_describe, crowd_user_number }
}

/** What a user has settled for all conversations. */
export function chatSettings(db: Database, user: User): ChatSettings {
  const settled = db
    .select()
    .from(members)
    .where(and(eq(members.user_id, user.id), or(members.muted, members.pinned)))
    .all()
  const codes = (chosen: Member[]) => chosen.map(({ session_code }) => session_code)
  return {
    chat_disturb: codes(settled.filter(({ muted }) => muted)),
    chat_top: codes(settled.filter(({ pinned }) => pinned)),
    chat_black: db
      .select({ waste_id: users.waste_id })
      .from(blocks)
      .innerJoin(users, eq(users.id, blocks.blocked_id))
      .where(eq(blocks.user_id, user.id))
      .all()
      .map(({ waste_id }) => waste_id),
  }
}
