import { and, eq } from 'drizzle-orm'
import { NoticeKind } from '#contract/notice'
import { Refusal } from '../answer'
import type { Work } from '../database'
import { countOf } from '../queries'
import { decisions, type PendingDecision } from '../tables/decisions'
import { type User, users } from '../tables/users'
import { nameOf } from './accounts'
import { notify } from './notices'

interface Report {
  category: string
  title: string
  describe: string
  /** Paths in the bucket. */
  pictures: string[]
  session_code?: number
}

/** So many reports of one user may wait for an operator. */
const WAITING = 20

/** Lets an operator decide on what one user says of another. */
export function report({ db, now }: Work, user: User, reported: User, told: Report) {
  const waiting = and(eq(decisions.user_id, user.id), eq(decisions.kind, 'report'))
  if (countOf(db, decisions, waiting) >= WAITING) throw new Refusal('您的举报较多，请等我们处理后再提交')

  const lines = Object.entries({
    被举报人: `${nameOf(reported)} (${reported.waste_id})`,
    聊天编号: told.session_code,
    分类: told.category,
    标题: told.title,
    描述: told.describe,
  })
    .filter(([, text]) => text)
    .map(([name, text]) => `${name}：${text}`)
  const { pictures } = told
  db.insert(decisions)
    .values({ kind: 'report', user_id: user.id, target_id: reported.id, lines, pictures, created_at: now })
    .run()
}

export const reportCheck = {
  title: '举报投诉',

  decide(work: Work, { user_id, target_id }: PendingDecision, accept: boolean, reason: string) {
    const reported = work.db.select().from(users).where(eq(users.id, target_id!)).get()!
    const outcome = accept ? '经核实属实，我们已提醒对方' : '暂未发现违规'
    tell(user_id, `你对${nameOf(reported)}的举报${outcome}。${reason}`)
    if (accept) tell(reported.id, `你的行为被举报并核实违规，请遵守社区规范。${reason}`)

    function tell(receiver: number, memo: string) {
      notify(work, receiver, { classify: NoticeKind.system, memo })
    }
  },
}
