import type { GameCard } from '#contract/gameCards'
import { MentorState } from '#contract/mentors'
import { visit } from '@/common/navigation'

/** How far an own game card is on its way to a mentor's, by `is_mentor`. One under review leads nowhere. */
export const mentorship: Record<number, { text: string; code?: 'apply' | 'edit' } | undefined> = {
  0: { text: '申请认证导师', code: 'apply' },
  1: { text: '编辑导师资料', code: 'edit' },
  3: { text: '审核中' },
}

/** Opens the service that the user offers with a card, or could offer. Resolves whether it opened. */
export function openMentorship({ id, is_mentor }: GameCard) {
  const query = { param: id, code: mentorship[is_mentor]?.code ?? 'view' }
  return visit('/pages/user/apply-mentor', { query })
}

/** What else goes when a card is deleted, by the state of the service that it offers. */
export const deletionTexts: Record<number, string | undefined> = {
  [MentorState.paid]: '已支付的300星币认证费用只退还200星币，100星币审核费用不退。',
  [MentorState.applied]: '导师认证申请会一起撤回。已支付的300星币只退还200星币，100星币审核费用不退。',
  [MentorState.offered]: '导师认证、价格和评价会一起删除，200星币保证金会退还。',
}
