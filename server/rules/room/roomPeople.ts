import { and, desc, eq, gt, lte, max } from 'drizzle-orm'
import type { CommentFrame } from '#contract/roomFrames'
import { RoomGroup } from '#contract/roomRoles'
import { Refusal } from '../../answer'
import { audioChannelOf } from '../../audio/hearers'
import type { Database, Work } from '../../database'
import { countUse } from '../../limits'
import { addressOf } from '../../media/addresses'
import { nodesOf } from '../../media/typedText'
import { hasLines, type Line, linesOf } from '../../phones/lines'
import { prepared } from '../../queries'
import { room_bans, room_comments, room_seats, room_stays, rooms } from '../../tables/rooms'
import { type User, users } from '../../tables/users'
import { nameOf, person, userById } from '../account/accounts'
import { audioRoomsOf } from './audioRooms'
import { endVoice, isSpeaking } from './microphones'
import { arrive, channelOf, depart, openRooms, phonesOf, presentIn, tellRoom } from './presence'
import { linkOf } from './roomLinks'
import { expectRoom, expectStaff, isBanned, roleIn } from './rooms'
import { stateOf } from './roomState'
import { leaveSeats, seatsHeldBy, silence, tellSeats } from './seats'

// Who comes and goes in a room, and what is said there.

/** How long a phone that has lost its line may be away, in seconds. */
const PATIENCE = 6
/** How long comments are kept for phones that have missed them. */
const KEPT = 600
/** From so many rooms people are let go in a second. More would keep everybody else waiting. */
const ROOMS_AT_ONCE = 50
/** Longer ago than that, nobody reads on. */
const MISSED = 100

type RoomComment = typeof room_comments.$inferSelect

function commentFrame(
  { id, room_num, text, images }: RoomComment,
  writer: User,
  origin: string,
): CommentFrame {
  const nickname = nameOf(writer)
  return {
    code: 'comment',
    id,
    text: `${nickname}:${text}`,
    roomid: room_num,
    waste_id: writer.waste_id,
    nickname,
    images: addressOf(images, origin),
    describe: nodesOf(text, origin),
  }
}

/** Shows a comment to everybody in a room. `images` is a place, see `placeOf`. */
function writeComment(work: Work, writer: User, room_num: number, text: string, images = '') {
  const { db, now } = work
  const written = { room_num, user_id: writer.id, text, images, created_at: now }
  const comment = db.insert(room_comments).values(written).returning().get()
  tellRoom(work, room_num, ({ origin }) => commentFrame(comment, writer, origin))
}

/** The same, for somebody who wants to say something. */
export function say(work: Work, writer: User, room_num: number, text: string, images: string) {
  expectRoom(work.db, writer, room_num)
  if (isBanned(work.db, room_num, writer, 'speak')) throw new Refusal('你已被禁止发言')
  if (!text && !images) throw new Refusal('请输入内容!')
  countUse({ roomNews: writer.id })
  writeComment(work, writer, room_num, text, images)
}

const newestComment = prepared(['room_num'], (db, { room_num }) =>
  db
    .select({ id: max(room_comments.id) })
    .from(room_comments)
    .where(eq(room_comments.room_num, room_num)),
)

/** What was said after the last comment that a phone has. */
function commentsAfter(db: Database, room_num: number, last: number, origin: string) {
  return db
    .select({ comment: room_comments, writer: users })
    .from(room_comments)
    .innerJoin(users, eq(users.id, room_comments.user_id))
    .where(and(eq(room_comments.room_num, room_num), gt(room_comments.id, last)))
    .orderBy(desc(room_comments.id))
    .limit(MISSED)
    .all()
    .reverse()
    .map(({ comment, writer }) => commentFrame(comment, writer, origin))
}

/** A phone enters, or comes back: then it names the last comment that the room had when it was there. */
export function enterRoom(work: Work, user: User, room_num: number, line: Line, last?: number) {
  const { db, now } = work
  // The turn of others may not have come yet, and nobody is to meet them.
  letGo(work, room_num, user)
  const gone_at = presentIn(db, room_num).get(user.id)?.gone_at
  // A new page, such as after a reload, knows nothing of the microphone that the lost one had open.
  const isLate = last === undefined || isLost(work, { gone_at })
  if (isLate && gone_at !== undefined && isSpeaking(db, room_num, user))
    endVoice(work, user, room_num, gone_at)
  db.update(rooms).set({ visited_at: now }).where(eq(rooms.room_num, room_num)).run()
  arrive(work, room_num, user, line, {
    ...stateOf(db, room_num)(line),
    link: linkOf(work, room_num),
    comments: last === undefined ? [] : commentsAfter(db, room_num, last, line.origin),
    last_comment: newestComment(db, { room_num })?.id ?? last ?? 0,
  })
}

function closeStay({ db, now }: Work, { id }: User, room_num: number) {
  const open = and(eq(room_stays.user_id, id), eq(room_stays.room_num, room_num), eq(room_stays.end_time, 0))
  db.update(room_stays).set({ end_time: now }).where(open).run()
}

/** Ends what somebody's phones hear of a room, whatever they do. */
function cutOff({ db, afterwards }: Work, user: User, room_num: number) {
  if (!hasLines(db, user.id)) return
  const voices = audioRoomsOf(db, room_num).map(audioChannelOf)
  const own = (channel: string) => linesOf(db, channel).filter(({ user_id }) => user_id === user.id)
  const [pages, ears] = [own(channelOf(room_num)), voices.flatMap(own)]
  afterwards(() => {
    // A page still hears why.
    for (const { socket } of pages) socket.close()
    for (const { socket } of ears) socket.terminate()
  })
}

/** Somebody leaves: the seat is free, and nothing is to be paid any longer, or has been since some time ago. */
export function leaveRoom(work: Work, user: User, room_num: number, since?: number) {
  leaveSeats(work, user, room_num, { since })
  closeStay(work, user, room_num)
  depart(work, room_num, user, 'leave_room', `${nameOf(user)}离开房间`)
  cutOff(work, user, room_num)
}

/** Somebody leaves all rooms at once, on all phones. */
export function leaveRooms(work: Work, user: User) {
  for (const [room_num, here] of openRooms(work.db)) if (here.has(user.id)) leaveRoom(work, user, room_num)
}

/** A phone has lost its line. Its user may be back in a moment, or have another phone there, which is silent. */
export function missPhone(work: Work, user: User, room_num: number, { token }: Line) {
  const { db, now } = work
  const member = presentIn(db, room_num).get(user.id)
  const others = phonesOf(db, room_num, user)
  if (!member) return
  if (!others.length) member.gone_at = now
  else if (member.speaks_by === token && !others.some((line) => line.token === token)) {
    member.speaks_by = undefined
    if (isSpeaking(db, room_num, user)) endVoice(work, user, room_num)
  }
}

/** After a restart nobody is back yet, but whoever had a seat may still come. */
export function missSitters({ db, now }: Work) {
  const { id, waste_id, nickname, nickname_wechat, avatar } = users
  const sitters = db
    .select({ room_num: room_seats.room_num, user: { id, waste_id, nickname, nickname_wechat, avatar } })
    .from(room_seats)
    .innerJoin(users, eq(users.id, room_seats.user_id))
    .all()
  for (const { room_num, user } of sitters)
    presentIn(db, room_num).set(user.id, { info: person(user), times: now * 1000, gone_at: now })
}

const isLost = ({ now }: Work, { gone_at }: { gone_at?: number }) =>
  gone_at !== undefined && now - gone_at >= PATIENCE

/** Lets those go from a room whose phones have not come back. Answers whether there were any. */
function letGo(work: Work, room_num: number, back?: User) {
  const lost = [...presentIn(work.db, room_num)].filter(
    ([user_id, member]) => user_id !== back?.id && isLost(work, member),
  )
  // Nobody has heard them since.
  for (const [user_id, { gone_at }] of lost) leaveRoom(work, userById(work.db, user_id), room_num, gone_at)
  return lost.length > 0
}

/** Whoever has stayed away leaves, from some rooms at a time. */
export function watchRooms(work: Work) {
  const { db, now } = work
  let cleared = 0
  for (const [room_num, here] of openRooms(db)) {
    if (letGo(work, room_num)) cleared++
    if (!here.size) openRooms(db).delete(room_num)
    if (cleared === ROOMS_AT_ONCE) break
  }
  db.delete(room_comments)
    .where(lte(room_comments.created_at, now - KEPT))
    .run()
}

/** What owner and managers do to anybody in their room, managers included, and nobody else does to the owner. */
const notToOwner = {
  takeOffSeat: '不能将房主抱下麦位',
  putOut: '不能将房主踢出房间',
  ban: '不能禁止房主进入房间',
  silence: '不能禁止房主发言',
}

function expectPower(db: Database, staff: User, user: User, room_num: number, deed: keyof typeof notToOwner) {
  expectStaff(db, staff, room_num)
  const isOwner = roleIn(db, room_num, user)?.group_id === RoomGroup.owner
  if (isOwner && staff.id !== user.id) throw new Refusal(notToOwner[deed])
}

/** Staff takes somebody off a seat. */
export function takeOffSeat(work: Work, staff: User, user: User, room_num: number) {
  expectPower(work.db, staff, user, room_num, 'takeOffSeat')
  const text = leaveSeats(work, user, room_num, { code: 'down_wheat' })
  if (!text) throw new Refusal('用户已经下麦')
  writeComment(work, staff, room_num, text)
}

/** Staff puts somebody out, who may come back. */
export function putOut(work: Work, staff: User, user: User, room_num: number) {
  const { db } = work
  expectPower(db, staff, user, room_num, 'putOut')
  // Lists of the best givers also name people who have gone.
  if (!presentIn(db, room_num).has(user.id)) throw new Refusal('用户已经离开房间')
  if (seatsHeldBy(db, user, room_num).length) takeOffSeat(work, staff, user, room_num)
  closeStay(work, user, room_num)
  const text = `${nameOf(user)}被管理踢出房间!`
  depart(work, room_num, user, 'kick_out_room', text)
  writeComment(work, staff, room_num, text)
  cutOff(work, user, room_num)
}

/** Staff puts somebody out for good. */
export function ban(work: Work, staff: User, user: User, room_num: number) {
  expectPower(work.db, staff, user, room_num, 'ban')
  if (presentIn(work.db, room_num).has(user.id)) putOut(work, staff, user, room_num)
  bar(work, user, room_num, 'enter')
}

const bar = ({ db }: Work, { id }: User, room_num: number, kind: 'speak' | 'enter') =>
  db.insert(room_bans).values({ room_num, user_id: id, kind }).onConflictDoNothing().run()

/** Staff forbids somebody to speak, or allows it again. */
export function allowSpeaking(work: Work, staff: User, user: User, room_num: number, allowed: boolean) {
  const { db } = work
  if (allowed) expectStaff(db, staff, room_num)
  else expectPower(db, staff, user, room_num, 'silence')
  countUse({ roomNews: staff.id })
  if (allowed) {
    const { changes } = db
      .delete(room_bans)
      .where(
        and(eq(room_bans.room_num, room_num), eq(room_bans.user_id, user.id), eq(room_bans.kind, 'speak')),
      )
      .run()
    if (!changes) return
  } else {
    bar(work, user, room_num, 'speak')
    silence(work, user, room_num)
  }
  const did = allowed ? '被管理允许发言!' : undefined
  writeComment(work, staff, room_num, tellSeats(work, room_num, user, 'no_speaking', did))
}
