import { and, asc, eq, getTableColumns } from 'drizzle-orm'
import type { Decision } from '#contract/desk'
import { Refusal } from './answer'
import type { Database, Work } from './database'
import { identityCheck } from './rules/identities'
import { reportCheck } from './rules/reports'
import { decisions, type PendingDecision } from './tables/decisions'
import { users } from './tables/users'

interface Rule {
  title: string
  /** What the operator gets to see beyond what stands in the row, such as secrets that no table may hold. */
  show?: (db: Database, decision: PendingDecision) => Pick<Decision, 'lines' | 'pictures'>
  decide: (work: Work, decision: PendingDecision, accept: boolean, reason: string) => void
}

/**
 * What an operator decides, and what follows from it, by the `kind` of the decision.
 * To ask for one, add a row to the table `decisions`.
 */
export const rules: Record<string, Rule> = { identity: identityCheck, report: reportCheck }

export function pendingDecisions(db: Database): Decision[] {
  return db
    .select({ ...getTableColumns(decisions), waste_id: users.waste_id, nickname: users.nickname })
    .from(decisions)
    .innerJoin(users, eq(users.id, decisions.user_id))
    .orderBy(asc(decisions.id))
    .all()
    .map((decision) => ({
      id: String(decision.id),
      title: rules[decision.kind]?.title ?? decision.kind,
      waste_id: decision.waste_id,
      nickname: decision.nickname,
      lines: decision.lines,
      pictures: decision.pictures,
      at: decision.created_at,
      ...rules[decision.kind]?.show?.(db, decision),
    }))
}

export function decide(work: Work, id: string, accept: boolean, reason: string) {
  const decision = work.db
    .delete(decisions)
    .where(and(eq(decisions.id, Number(id))))
    .returning()
    .get()
  const rule = decision && rules[decision.kind]
  if (!rule) throw new Refusal('这件事已经处理过了')
  rule.decide(work, decision, accept, reason)
}
