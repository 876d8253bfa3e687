import { and, eq } from 'drizzle-orm'
import type { InvitationFrame, LinkFrame } from '#contract/roomFrames'
import type { Rival, RoomLink } from '#contract/roomLinks'
import { audioRoleOf, type LinkSettings, RoomTemplate } from '#contract/rooms'
import { Refusal } from '../../answer'
import type { Database, Work } from '../../database'
import { countUse } from '../../limits'
import { linesOf, send } from '../../phones/lines'
import { room_invitations, room_links } from '../../tables/roomLinks'
import { rooms } from '../../tables/rooms'
import type { User } from '../../tables/users'
import { nameOf, person } from '../account/accounts'
import { accepts, fittingAnchors, isLive, staffIn, type Wish } from './anchors'
import { openLink } from './audioRooms'
import { isSpeaking } from './microphones'
import { channelOf, presentIn, tellRoom } from './presence'
import { expectStaff, roomByNumber, roomOwner, type RoomRow } from './rooms'
import { tellChange } from './roomState'

// Two anchors' rooms that hear each other, and the contests of their gifts. Only who runs a room does anything about
// it; everybody in both rooms hears of it.

/** How long a link lasts without anybody who runs one of the rooms, and how long an invitation can be answered. */
const PATIENCE = 10
const OPEN = 300
/** So long after its end a contest waits for gifts: phones count down a little later, and gifts need a moment. */
const LAST_GIFTS = 2

type Link = typeof room_links.$inferSelect

const sides = ({ room_num, rival_num }: Link) => [room_num, rival_num]
const rivalOf = (link: Link, room_num: number) =>
  link.room_num === room_num ? link.rival_num : link.room_num

function change(db: Database, { id }: Link, changed: Partial<Link>) {
  return db.update(room_links).set(changed).where(eq(room_links.id, id)).returning().get()
}

const anchorOf = (db: Database, room_num: number): Rival => ({
  ...person(roomOwner(db, room_num)),
  roomid: room_num,
})

/** A link as the phones of one of its rooms show it. */
function linkRecord({ db, now }: Work, link: Link, room_num: number): RoomLink {
  const { id, pk_start, pk_time, scoring } = link
  const scores = [link.score / 100, link.rival_score / 100]
  const [masterScore, rivalScore] = link.room_num === room_num ? scores : scores.toReversed()
  const left = scoring ? Math.max(0, pk_start + pk_time * 60 - now) : 0
  return {
    id,
    rival: anchorOf(db, rivalOf(link, room_num)),
    ...(pk_start && {
      pk: {
        isNowPkTime: pk_time,
        left,
        isScoring: scoring,
        masterScore: masterScore!,
        rivalScore: rivalScore!,
      },
    }),
  }
}

/** The running link of a room, for somebody who enters. */
export function linkOf(work: Work, room_num: number) {
  const link = openLink(work.db, room_num)
  return link ? linkRecord(work, link, room_num) : null
}

/** Tells both rooms what has become of their link. Without a user the server has done it by itself. */
function tellBoth(work: Work, link: Link, code: LinkFrame['code'], did: string, by?: User) {
  for (const room_num of sides(link))
    tellRoom(work, room_num, {
      code,
      text: by ? nameOf(by) + did : did,
      roomid: room_num,
      waste_id: by?.waste_id ?? 0,
      link: link.end_time ? null : linkRecord(work, link, room_num),
    })
}

function tellStaff(work: Work, room_num: number, frame: InvitationFrame) {
  const staff = staffIn(work.db, room_num)
  const lines = linesOf(work.db, channelOf(room_num)).filter(({ user_id }) => staff.includes(user_id!))
  work.afterwards(() => lines.forEach((line) => send(line, frame)))
}

function expectAnchor(db: Database, user: User, room_num: number): RoomRow {
  const row = expectStaff(db, user, room_num)
  if (row.category.template_id !== RoomTemplate.solo) throw new Refusal('该房间不支持连麦')
  return row
}

export function invite(work: Work, user: User, room_num: number, obj_room_num: number) {
  const { db, now } = work
  const own = expectAnchor(db, user, room_num)
  const other = roomByNumber(db, obj_room_num)
  if (!other || other.category.template_id !== RoomTemplate.solo || obj_room_num === room_num)
    throw new Refusal('该房间不支持连麦')
  expectLive(db, obj_room_num)
  if (!accepts(db, other, own)) throw new Refusal('对方不接受连麦邀请')
  expectMayLink(work, room_num, obj_room_num)
  countUse({ invitations: user.id })
  db.insert(room_invitations)
    .values({ room_num, obj_room_num, created_at: now })
    .onConflictDoUpdate({
      target: [room_invitations.room_num, room_invitations.obj_room_num],
      set: { created_at: now },
    })
    .run()
  tellStaff(work, obj_room_num, invitationFrame(work, user, 'invite_wheat', '邀请连麦!', room_num))
}

const invitationFrame = (
  { db }: Work,
  user: User,
  code: InvitationFrame['code'],
  did: string,
  room_num: number,
): InvitationFrame => ({
  code,
  text: nameOf(user) + did,
  roomid: room_num,
  waste_id: user.waste_id,
  rival: anchorOf(db, room_num),
})

/** Answers the invitation of another room. */
export function answer(work: Work, user: User, room_num: number, inviter: number, agrees: boolean) {
  const { db, now } = work
  expectAnchor(db, user, room_num)
  const waiting = and(eq(room_invitations.room_num, inviter), eq(room_invitations.obj_room_num, room_num))
  const invitation = db.select().from(room_invitations).where(waiting).get()
  if (!invitation || now - invitation.created_at > OPEN) throw new Refusal('连麦邀请已失效')
  db.delete(room_invitations).where(waiting).run()
  if (agrees) {
    expectLive(db, inviter)
    return link(work, user, room_num, inviter)
  }
  tellStaff(work, inviter, invitationFrame(work, user, 'refuse_wheat', '拒绝了连麦请求!', room_num))
}

function expectLive(db: Database, room_num: number) {
  if (!isLive(db, room_num)) throw new Refusal('对方暂时不在直播')
}

/** Whoever is behind in a contest has to stay, also after its end. */
function expectMayLeave(work: Work, room_num: number, refusal = '分数低的一方不允许主动退出!') {
  const link = openLink(work.db, room_num)
  const pk = link && linkRecord(work, link, room_num).pk
  if (pk && pk.masterScore < pk.rivalScore) throw new Refusal(refusal)
}

/** A new link ends those that the two rooms have, and with them a contest that viewers are paying for. */
function expectMayLink(work: Work, room_num: number, rival_num: number) {
  const isInContest = (side: number) => openLink(work.db, side)?.scoring
  if (isInContest(room_num)) throw new Refusal('PK还没有结束！')
  if (isInContest(rival_num)) throw new Refusal('对方正在PK，请稍后再试')
  expectMayLeave(work, room_num)
  expectMayLeave(work, rival_num, '对方暂时不能连麦')
}

function link(work: Work, user: User, room_num: number, rival_num: number) {
  const { db, now } = work
  expectMayLink(work, room_num, rival_num)
  countUse({ roomNews: user.id })
  for (const side of [room_num, rival_num]) {
    const former = openLink(db, side)
    if (former) end(work, former, '挂断连麦!')
  }
  const begun = db.insert(room_links).values({ room_num, rival_num, start_time: now }).returning().get()
  tellBoth(work, begun, 'agree_wheat', '同意连麦请求!', user)
}

function end(work: Work, link: Link, did: string, by?: User) {
  const ended = change(work.db, link, { end_time: work.now, scoring: false })
  tellBoth(work, ended, 'hangup_link', did, by)
}

/** Links the room with one whose anchor is there and fits, by chance. */
export function matchRandomly(work: Work, user: User, room_num: number, wish: Wish): Rival {
  const { db } = work
  const own = expectAnchor(db, user, room_num)
  const rival = fittingAnchors(db, own, wish).find(({ room }) => !openLink(db, room.room_num))
  if (!rival) throw new Refusal('暂时没有可以连麦的主播')
  link(work, user, room_num, rival.room.room_num)
  return anchorOf(db, rival.room.room_num)
}

export function saveSettings(work: Work, user: User, room_num: number, link_settings: LinkSettings) {
  expectAnchor(work.db, user, room_num)
  if (![2, 5, 10].includes(link_settings.pk_time)) throw new Refusal('请选择PK时间')
  work.db.update(rooms).set({ link_settings }).where(eq(rooms.room_num, room_num)).run()
  tellChange(work, room_num)
}

function expectLink(db: Database, user: User, room_num: number) {
  expectAnchor(db, user, room_num)
  const link = openLink(db, room_num)
  if (!link) throw new Refusal('当前没有连麦')
  return link
}

export function hangUpLink(work: Work, user: User, room_num: number) {
  const link = expectLink(work.db, user, room_num)
  expectMayLeave(work, room_num)
  end(work, link, '挂断连麦!', user)
}

export function startPk(work: Work, user: User, room_num: number) {
  const link = expectLink(work.db, user, room_num)
  // Whoever is behind can't begin anew.
  if (link.scoring && !isOver(link, work.now)) throw new Refusal('PK还没有结束！')
  expectLive(work.db, rivalOf(link, room_num))
  const { pk_time } = roomByNumber(work.db, room_num)!.room.link_settings
  const begun = change(work.db, link, {
    pk_start: work.now,
    pk_time,
    scoring: true,
    score: 0,
    rival_score: 0,
  })
  tellBoth(work, begun, 'begin_pk', '开始PK!', user)
}

const isOver = ({ pk_start, pk_time }: Link, now: number) => now >= pk_start + pk_time * 60 + LAST_GIFTS

/** A phone has counted down, mostly before the last gifts are there. Then the server ends the contest by itself. */
export function endPk(work: Work, user: User, room_num: number) {
  const link = expectLink(work.db, user, room_num)
  if (link.scoring && isOver(link, work.now)) finishPk(work, link, user)
}

function finishPk(work: Work, link: Link, by?: User) {
  tellBoth(work, change(work.db, link, { scoring: false }), 'end_pk', 'PK结束!', by)
}

/** Gifts to one of two rooms in a contest count for it. */
export function scoreGift(work: Work, user: User, room_num: number, cents: number) {
  const link = openLink(work.db, room_num)
  if (!link?.scoring || isOver(link, work.now)) return
  const field = link.room_num === room_num ? 'score' : 'rival_score'
  const scored = change(work.db, link, { [field]: link[field] + cents })
  tellBoth(work, scored, 'pk_score', `pk积分:${scored[field] / 100}`, user)
}

/**
 * Ends contests whose time is up, and links of which only one side is left. Leaving ends no contest: gifts still decide
 * it, and whoever comes back finds it running.
 */
export function watchLinks(work: Work) {
  const { db, now } = work
  for (const link of db.select().from(room_links).where(eq(room_links.end_time, 0)).all()) {
    const isAlone = !link.scoring && !sides(link).every((room_num) => isLive(db, room_num))
    const alone_since = isAlone ? (link.alone_since ?? now) : null
    if (alone_since !== null && now - alone_since >= PATIENCE) end(work, link, '连麦已结束')
    else {
      if (alone_since !== link.alone_since) change(db, link, { alone_since })
      if (link.scoring && isOver(link, now)) finishPk(work, link)
    }
  }
}

/** In which role somebody who is in one of two linked rooms hears both, and whether they are heard there. */
export function placeInLink(db: Database, user: User, room: string) {
  const id = Number(/^link([1-9]\d*)$/.exec(room)?.[1]) || 0
  const link = db
    .select()
    .from(room_links)
    .where(and(eq(room_links.id, id), eq(room_links.end_time, 0)))
    .get()
  // An anchor may watch the other room on a second phone.
  if (!link || !sides(link).some((side) => presentIn(db, side).has(user.id))) return
  const mayTalk = () => sides(link).some((side) => isSpeaking(db, side, user))
  return { role: audioRoleOf(RoomTemplate.solo), isThere: true, mayTalk }
}
