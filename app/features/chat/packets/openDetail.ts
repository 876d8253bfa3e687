import type { LetterPacket } from '#contract/letter'
import { visit } from '@/common/navigation'

/** Opens the page of a red packet, with everybody who has got a share. */
export const openDetail = ({ id: redpacket_id, secret_code }: LetterPacket) =>
  visit('/pages/chat/red-packet', { query: { redpacket_id, secret_code } })
