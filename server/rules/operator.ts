import type { Work } from '../database'
import { decisions } from '../tables/decisions'

type Asked = Omit<typeof decisions.$inferInsert, 'id' | 'created_at'>

/** Lets an operator decide something. What follows stands in `server/decisions.ts`. */
export function askOperator(
  { db, now }: Work,
  { lines = [], pictures = [], ...asked }: Partial<Asked> & Pick<Asked, 'kind' | 'user_id'>,
) {
  db.insert(decisions)
    .values({ ...asked, lines, pictures, created_at: now })
    .run()
}

/** What an operator reads, in a line each, without what is missing: `linesOf({ 标题: title, 描述: describe })`. */
export const linesOf = (named: Record<string, string | number>) =>
  Object.entries(named)
    .filter(([, text]) => text)
    .map(([name, text]) => `${name}：${text}`)
