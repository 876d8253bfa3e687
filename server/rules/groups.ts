import { and, asc, eq, getTableColumns } from 'drizzle-orm'
import type { Crowd as CrowdRecord } from '#contract/groups'
import type { CrowdEvent, LetterInvitation } from '#contract/letter'
import { Refusal } from '../answer'
import type { Database, Work } from '../database'
import { countOf } from '../queries'
import { conversations, members } from '../tables/conversations'
import { type Crowd, crowds } from '../tables/groups'
import { type User, users } from '../tables/users'
import { person, userById } from './account/accounts'
import { tellGroup } from './chat/announcing'
import { findGroup, membership, openConversation } from './chat/conversations'
import { newestIn } from './chat/letters'
import { writeLetter } from './chat/writing'

/** Opens a group with its creator as the only member. */
export function createGroup(
  work: Work,
  creator: User,
  given: Omit<typeof crowds.$inferInsert, 'session_code' | 'creator_id'>,
): Crowd {
  const { db, now } = work
  const { session_code } = db.insert(conversations).values({ created_at: now }).returning().get()
  const crowd = db
    .insert(crowds)
    .values({ ...given, session_code, creator_id: creator.id })
    .returning()
    .get()
  addMember(work, creator, crowd)
  writeLetter(work, creator, crowd, { invite_msg: eventOf('creat', crowd) })
  return crowd
}

export function expectGroup(db: Database, session_code: number) {
  const crowd = findGroup(db, { session_code })
  if (!crowd) throw new Refusal('该群聊不存在')
  return crowd
}

/** What a user has settled for a group; refuses conversations of two, and groups of others. */
export function expectGroupOf(db: Database, user: User, session_code: number) {
  expectGroup(db, session_code)
  return membership(db, user, session_code, '你不在该群聊中')
}

/** A group whose creator is asking. */
export function expectOwnGroup(db: Database, user: User, session_code: number) {
  const crowd = expectGroup(db, session_code)
  if (crowd.creator_id !== user.id) throw new Refusal('只有群主可以进行此操作')
  return crowd
}

const { waste_id, nickname, nickname_wechat, avatar } = getTableColumns(users)

export function groupRecord(
  db: Database,
  { session_code, creator_id, crowd_name, crowd_logo, crowd_labels, crowd_describe }: Crowd,
): CrowdRecord {
  const people = db
    .select({ waste_id, nickname, nickname_wechat, avatar })
    .from(members)
    .innerJoin(users, eq(users.id, members.user_id))
    .where(eq(members.session_code, session_code))
    .orderBy(asc(members.joined_at), asc(users.id))
    .all()
  return {
    crowd_name,
    crowd_logo,
    crowd_labels,
    crowd_describe,
    crowd_session_code: session_code,
    crowd_user_number: people.length,
    crowd_creator: userById(db, creator_id).waste_id,
    members: people.map((user) => ({ waste_id: user.waste_id, user: person(user) })),
  }
}

const eventOf = (event: CrowdEvent['event'], { crowd_name }: Crowd) =>
  JSON.stringify({ event, crowd_name } satisfies Partial<CrowdEvent>)

/** Makes a user a member, and tells the others. */
export function joinGroup(work: Work, user: User, crowd: Crowd) {
  addMember(work, user, crowd)
  writeLetter(work, user, crowd, { join_msg: eventOf('join', crowd) })
}

/** What was written before is for those who were there: anybody may join. */
function addMember(work: Work, { id: user_id }: User, { session_code }: Crowd) {
  const { db, now } = work
  const last = newestIn(db, session_code)
  const before = { newest: last, read_up_to: last, emptied_up_to: last }
  db.insert(members)
    .values({ session_code, user_id, ...before, joined_at: now })
    .run()
  tellNumber(work, session_code)
}

function tellNumber(work: Work, session_code: number) {
  const crowd_user_number = countOf(work.db, members, eq(members.session_code, session_code))
  const frame = { use_type: 'daily_crowd', code: 'crowd_members', session_code, crowd_user_number } as const
  tellGroup(work, session_code, () => frame)
}

/**
 * Ends a membership. A group passes to whoever has been there longest, as long as they can open it, and ends with its last
 * member.
 */
export function leaveGroup(work: Work, { id: user_id }: User, { session_code, creator_id }: Crowd) {
  const { db } = work
  const inCrowd = eq(members.session_code, session_code)
  db.delete(members)
    .where(and(inCrowd, eq(members.user_id, user_id)))
    .run()
  const next = db
    .select({ user_id: members.user_id })
    .from(members)
    .innerJoin(users, eq(users.id, members.user_id))
    .where(inCrowd)
    .orderBy(asc(users.young_type), asc(members.joined_at), asc(members.user_id))
    .get()
  const crowd = eq(crowds.session_code, session_code)
  // The letters stay: money of a red packet among them may still have to go back.
  if (!next) db.delete(crowds).where(crowd).run()
  else if (user_id === creator_id) db.update(crowds).set({ creator_id: next.user_id }).where(crowd).run()
  tellNumber(work, session_code)
}

export function leaveAllGroups(work: Work, user: User) {
  const own = work.db
    .select({ crowd: crowds })
    .from(members)
    .innerJoin(crowds, eq(crowds.session_code, members.session_code))
    .where(eq(members.user_id, user.id))
    .all()
  for (const { crowd } of own) leaveGroup(work, user, crowd)
}

/** Invites somebody by a letter in the private chat of the two. */
export function inviteToGroup(work: Work, member: User, crowd: Crowd, other: User) {
  const { session_code, crowd_name, crowd_logo } = crowd
  const invitation: LetterInvitation = {
    scene: 'crowd_invite',
    type: 0,
    title: crowd_name,
    medium_url: crowd_logo,
    crowd_session_code: session_code,
  }
  const talk = openConversation(work, member, other)
  writeLetter(work, member, talk, { share_msg: JSON.stringify(invitation) })
}
