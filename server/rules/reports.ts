import { Refusal } from '../answer'
import type { Work } from '../database'
import type { Context } from '../serve'
import type { Crowd } from '../tables/groups'
import type { PendingDecision } from '../tables/decisions'
import type { rooms } from '../tables/rooms'
import type { User } from '../tables/users'
import { nameOf, userById } from './account/accounts'
import { conversationOf, findGroup } from './chat/conversations'
import { askOperator, expectFewWaiting, namedLines, tellOutcome } from './operator'
import { roomOwner, roomByNumber } from './room/rooms'

type Room = typeof rooms.$inferSelect

interface Report {
  category: string
  title: string
  describe: string
  /** Paths in the bucket. */
  pictures: string[]
}

/** Lets an operator decide on what a user says of somebody or something, which `named` tells. Answers its number. */
function report(
  context: Context,
  target: Pick<PendingDecision, 'kind' | 'target_id'>,
  named: Record<string, string | number>,
  { category, title, describe, pictures }: Report,
) {
  const kinds = ['report', 'crowd_report', 'room_report'] as const
  expectFewWaiting(context, kinds, '你的举报较多，请等我们处理后再提交')

  const lines = namedLines({ ...named, 分类: category, 标题: title, 描述: describe })
  return askOperator(context, { ...target, user_id: context.user.id, lines, pictures })
}

/** With the number of the chat of the two, if there is one. */
export function reportUser(context: Context, reported: User, session_code: number, told: Report) {
  const { db, user } = context
  if (reported.id === user.id) throw new Refusal('不能举报自己')
  if (session_code && session_code !== conversationOf(db, user, reported))
    throw new Refusal('该用户不在这个聊天里')
  const named = { 被举报人: `${nameOf(reported)} (${reported.waste_id})`, 聊天编号: session_code }
  return report(context, { kind: 'report', target_id: reported.id }, named, told)
}

export function reportGroup(context: Context, { session_code, crowd_name }: Crowd, told: Report) {
  const named = { 被举报群聊: `${crowd_name} (${session_code})` }
  return report(context, { kind: 'crowd_report', target_id: session_code }, named, told)
}

export function reportRoom(context: Context, { room_num, title }: Room, told: Report) {
  return report(
    context,
    { kind: 'room_report', target_id: room_num },
    { 被举报房间: `${title} (${room_num})` },
    told,
  )
}

const tell = (work: Work, receiver: number, memo: string) =>
  tellOutcome(work, receiver, { title: '举报处理结果', memo })

const outcomeOf = (accept: boolean) => (accept ? '经核实确有违规，我们已提醒对方' : '暂未发现违规行为')

export const reportCheck = {
  title: 'Report of a user',
  accepting: 'warn the reported user',

  decide(work: Work, { user_id, target_id }: PendingDecision, accept: boolean, reason: string) {
    const reported = userById(work.db, target_id!)
    tell(work, user_id, `你举报的${nameOf(reported)}${outcomeOf(accept)}。${reason}`)
    if (accept) tell(work, reported.id, `你的行为被举报，经核实确有违规，请遵守社区规范。${reason}`)
  },
}

export const groupReportCheck = {
  title: 'Report of a group',
  accepting: 'warn whoever runs the group',

  /** Whoever runs the group answers for it, unless it has ended meanwhile. */
  decide(work: Work, { user_id, target_id }: PendingDecision, accept: boolean, reason: string) {
    const crowd = findGroup(work.db, { session_code: target_id! })
    tell(work, user_id, `你举报的群聊${crowd?.crowd_name ?? ''}${outcomeOf(accept)}。${reason}`)
    if (accept && crowd)
      tell(work, crowd.creator_id, `群聊${crowd.crowd_name}被举报，经核实确有违规，请遵守社区规范。${reason}`)
  },
}

export const roomReportCheck = {
  title: 'Report of a room',
  accepting: 'warn the owner of the room',

  /** The owner answers for it. */
  decide(work: Work, { user_id, target_id }: PendingDecision, accept: boolean, reason: string) {
    const { title, room_num } = roomByNumber(work.db, target_id!)!.room
    tell(work, user_id, `你举报的房间${title}${outcomeOf(accept)}。${reason}`)
    const memo = `房间${title}被举报，经核实确有违规，请遵守社区规范。${reason}`
    if (accept) tell(work, roomOwner(work.db, room_num).id, memo)
  },
}
