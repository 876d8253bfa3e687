import { z } from 'zod'
import { call } from './call'
import { amount, nested, purchaseId, text, whole } from './fields'
import type { JsonText } from './jsonText'
import { type LetterPacket, sessionCode } from './letter'
import type { PublicProfile } from './user'

/** How many characters of good wishes a red packet takes. */
export const LONGEST_LUCK_WORDS = 30

/** For so many seconds a red packet can be opened. Then the rest goes back to its sender. */
export const PACKET_LASTS = 86_400

/** Why an amount of star coins can't go into a red packet, if anything speaks against it. */
export function refusalOf(amount: number, balance = Infinity) {
  if (!(amount > 0)) return '红包金额不正确!'
  if (amount > 1000) return '红包金额超出!'
  if (amount > balance) return '账户余额不足,请充值!'
}

/** Into how many shares a red packet for a group is divided. */
export const shares = { least: 3, most: 20 }

/** In px, as it is shown. */
const side = z.number().min(1).max(100)
const cover = z.object({
  url: text.max(1000),
  width: side,
  height: side,
  /** 0: it stands still. 1: a GIF. */
  type: z.literal([0, 1]),
})
/** The picture on a red packet. */
export type Cover = z.infer<typeof cover>

interface PacketClaim {
  nickname: string
  avatar: string
  createtime: number
  /** Star coins, with two decimals. */
  obtain_money: string
}

/** A red packet as it is when somebody opens it. */
export interface RedPacket extends LetterPacket {
  /** Always 0; other kinds can't be opened. */
  type: number
  creator: number
  ucreator: PublicProfile
  /** Star coins, with two decimals. */
  total_money: string
  face_gif: JsonText<Cover>
  /** The newest first. */
  record: PacketClaim[] | ''
}

const packet = { redpacket_id: whole, secret_code: text }
const claim = { ...packet, session_code: sessionCode, purchase_id: purchaseId }

/** Only those who take part in the conversation can open a red packet there. */
export const redPacketCalls = {
  /** Puts star coins into a packet for a group and answers its number. A letter then carries it there. */
  'letter/sendredpacket': call<number>()({
    send_money: amount,
    number: whole.pipe(
      z.int().min(shares.least, `数量最小${shares.least}`).max(shares.most, `数量最大${shares.most}`),
    ),
    session_code: sessionCode,
    red_packet_template_id: whole.optional(),
    luckwords: text.max(LONGEST_LUCK_WORDS, `祝福语最多${LONGEST_LUCK_WORDS}个字`),
    face_gif: nested(cover).optional(),
    purchase_id: purchaseId,
  }),
  'letter/openredpacket': call<RedPacket>()(packet),
  // Take a share. Each answers the number of the claim, which a letter then carries as its `red_packet_id`.
  'letter/receiveredpacket': call<number>()(claim),
  'letter/receivecrowdredpacket': call<number>()(claim),
}
