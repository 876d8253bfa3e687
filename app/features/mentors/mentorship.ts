import type { GameCard } from '#contract/gameCards'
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
