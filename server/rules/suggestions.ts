import type { SuggestionLevel } from '#contract/feedback'
import { isBlank } from '#contract/titles'
import { Refusal } from '../answer'
import type { Work } from '../database'
import type { Context } from '../serve'
import type { PendingDecision } from '../tables/decisions'
import { askOperator, expectFewWaiting, namedLines, tellOutcome } from './operator'

interface Suggestion {
  level_id: SuggestionLevel
  title: string
  describe: string
  /** Paths in the bucket. */
  pictures: string[]
}

const levels = { '0': '低', '1': '中', '2': '高' }

/** Lets an operator read what a user suggests. */
export function suggest(context: Context, { level_id, title, describe, pictures }: Suggestion) {
  if (isBlank(title + describe)) throw new Refusal('请填写建议标题或描述')
  expectFewWaiting(context, ['suggestion'], '你的建议较多，请等我们处理后再提交')
  const lines = namedLines({ 标题: title, 分级: level_id === 0 ? '' : levels[level_id], 描述: describe })
  return askOperator(context, { kind: 'suggestion', user_id: context.user.id, lines, pictures })
}

export const suggestionCheck = {
  title: 'Suggestion',
  accepting: 'tell the user that it is taken up',

  decide(work: Work, { user_id }: PendingDecision, accept: boolean, reason: string) {
    const outcome = accept ? '已被采纳，谢谢你让Wenlo交友变得更好' : '我们看过了，暂时没有采纳'
    tellOutcome(work, user_id, { title: '建议反馈', memo: `你的建议${outcome}。${reason}` })
  },
}
