import { asc, eq } from 'drizzle-orm'
import type { Decision } from '#contract/desk'
import { Refusal } from '../answer'
import type { Database, Work } from '../database'
import { addressOf } from '../media/addresses'
import { decisions, type PendingDecision } from '../tables/decisions'
import { users } from '../tables/users'
import { nameOf } from './account/accounts'
import { identityCheck } from './account/identities'
import { mentorCheck } from './mentors/mentors'
import { complaintCheck } from './mentors/ratings'
import { withdrawalCheck } from './money/withdrawals'
import { regionCheck } from './regions'
import { groupReportCheck, reportCheck, roomReportCheck } from './reports'
import { orderCheck, payoutCheck } from './shop/rebates'
import { proofCheck } from './shop/rewardTasks'
import { suggestionCheck } from './suggestions'
import { taskCheck } from './taskMarket/taskMarket'
import { videoCheck } from './video/videoUploads'
import { postCheck } from './youth'

/** What the operator reads first. Operators needn't read Chinese, as users do. */
interface Matter {
  title: string
  /** What accepting does: "pay it out". */
  accepting: string
}

type Shown = Pick<PendingDecision, 'lines' | 'pictures'> &
  Partial<Matter> & { sounds?: string[]; videos?: string[] }

interface Rule extends Matter {
  /** Labels of the star coins that the operator names when accepting. */
  amounts?: string[]
  /** What the operator gets to see in place of what the row holds, such as secrets that no table may hold. */
  show?: (db: Database, decision: PendingDecision) => Shown
  /** What changes for the user once an operator has it before them. */
  takeUp?: (work: Work, decision: PendingDecision) => void
  decide: (work: Work, decision: PendingDecision, accept: boolean, reason: string, amounts: number[]) => void
}

/**
 * What an operator decides, and what follows from it, by the `kind` of the decision.
 * Ask for one by `askOperator`.
 */
const rules: Record<PendingDecision['kind'], Rule> = {
  identity: identityCheck,
  mentor: mentorCheck,
  mentor_order: complaintCheck,
  region: regionCheck,
  report: reportCheck,
  crowd_report: groupReportCheck,
  room_report: roomReportCheck,
  post_for_minors: postCheck,
  suggestion: suggestionCheck,
  task: taskCheck,
  video: videoCheck,
  withdrawal: withdrawalCheck,
  shop_order: orderCheck,
  rebate_payout: payoutCheck,
  task_proof: proofCheck,
}

const forDesk = (place: string) => addressOf(place, '')

/** What an operator gets to see. */
export function pendingDecisions(work: Work): Decision[] {
  const { db } = work
  return (
    db
      .select({ decision: decisions, user: users })
      .from(decisions)
      .innerJoin(users, eq(users.id, decisions.user_id))
      // Outside shops decide about their orders by themselves: nobody waits for those.
      .orderBy(eq(decisions.kind, 'shop_order'), asc(decisions.id))
      .all()
      .map(({ decision, user }) => {
        const { amounts = [], show, takeUp, ...matter } = rules[decision.kind]
        takeUp?.(work, decision)
        const shown: Shown = show?.(db, decision) ?? decision
        const { title, accepting } = { ...matter, ...shown }
        const { lines, pictures, sounds = [], videos = [] } = shown
        return {
          id: String(decision.id),
          title,
          accepting,
          waste_id: user.waste_id,
          nickname: nameOf(user),
          lines,
          pictures: pictures.map(forDesk),
          sounds: sounds.map(forDesk),
          videos: videos.map(forDesk),
          amounts,
          at: decision.created_at,
        }
      })
  )
}

export function decide(work: Work, id: string, accept: boolean, reason: string, amounts: number[]) {
  const decision = work.db
    .delete(decisions)
    .where(eq(decisions.id, Number(id)))
    .returning()
    .get()
  if (!decision) throw new Refusal('This has been decided already.')
  rules[decision.kind].decide(work, decision, accept, reason, amounts)
}
