import { and, eq, inArray } from 'drizzle-orm'
import { NoticeKind } from '#contract/notice'
import { Refusal } from '../answer'
import type { Work } from '../database'
import { countOf } from '../queries'
import type { Context } from '../serve'
import { decisions, type PendingDecision } from '../tables/decisions'
import { userById } from './account/accounts'
import { notify, type Told } from './notices'
import { push, tellOfMatter } from './push'

type Asked = Omit<typeof decisions.$inferInsert, 'id' | 'created_at'>

/** Lets an operator decide something, and answers its number. What follows stands in `decisions.ts`. */
export function askOperator(
  work: Work,
  { lines = [], pictures = [], ...asked }: Partial<Asked> & Pick<Asked, 'kind' | 'user_id'>,
) {
  tellOfMatter(work, [asked.user_id])
  return work.db
    .insert(decisions)
    .values({ ...asked, lines, pictures, created_at: work.now })
    .returning({ id: decisions.id })
    .get().id
}

/** So much of one kind may wait for an answer to one user. */
const WAITING = 20

/** Refuses when a user has asked for much that still waits. */
export function expectFewWaiting(
  { db, user }: Context,
  kinds: readonly PendingDecision['kind'][],
  refusal: string,
) {
  const waiting = and(eq(decisions.user_id, user.id), inArray(decisions.kind, kinds))
  if (countOf(db, decisions, waiting) >= WAITING) throw new Refusal(refusal)
}

/** What an operator reads, in a line each, without what is missing: `namedLines({ 标题: title, 描述: describe })`. */
export const namedLines = (named: Record<string, string | number>) =>
  Object.entries(named)
    .filter(([, text]) => text)
    .map(([name, text]) => `${name}：${text}`)

/** Why an operator has refused, as the end of a notice: "原因：收款账户姓名不一致。" */
export const because = (reason: string) => (reason ? `原因：${reason.replace(/。$/, '')}。` : '')

interface Outcome extends Pick<Told, 'memo'> {
  /** The head of the notice on the phone. */
  title: string
  /** The page that shows what has become of the matter; by default the notices. */
  url?: string
  classify?: Told['classify']
}

/**
 * Tells somebody what an operator has decided about them, among their notices and on their phones. Balances that change
 * with it follow by themselves.
 */
export function tellOutcome(
  work: Work,
  user_id: number,
  { title, memo, url = '/pages/chat/chat?tab=notice', classify = NoticeKind.system }: Outcome,
) {
  notify(work, user_id, { classify, memo })
  push(work, userById(work.db, user_id), { title, content: memo, payload: { event: 2, url } })
}
