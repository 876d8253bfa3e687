import { and, asc, eq, getTableColumns } from 'drizzle-orm'
import type { Decision } from '#contract/desk'
import { Refusal } from './answer'
import type { Database, Work } from './database'
import { decisions, type PendingDecision } from './tables/decisions'
import { users } from './tables/users'

interface Rule {
  title: string
  decide: (work: Work, decision: PendingDecision, accept: boolean, reason: string) => void
}

/**
 * What an operator decides, and what follows from it, by the `kind` of the decision.
 * To ask for one, add a row to the table `decisions`.
 */
export const rules: Record<string, Rule> = {}

export function pendingDecisions(db: Database): Decision[] {
  return db
    .select({ ...getTableColumns(decisions), waste_id: users.waste_id, nickname: users.nickname })
    .from(decisions)
    .innerJoin(users, eq(users.id, decisions.user_id))
    .orderBy(asc(decisions.id))
    .all()
    .map(({ id, kind, waste_id, nickname, lines, pictures, created_at }) => ({
      id: String(id),
      title: rules[kind]?.title ?? kind,
      waste_id,
      nickname,
      lines,
      pictures,
      at: created_at,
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
