import type { Received } from '#contract/call'
import { redPacketCalls } from '#contract/redPackets'
import { jsonOf, placeOf } from '../media/addresses'
import { expectGroupOf } from '../rules/groups'
import { once } from '../rules/money/purchases'
import { claimShare, expectPacket, packetRecord, unwrapPacket, wrapPacket } from '../rules/chat/redPackets'
import { type Context, serve } from '../serve'

type Claim = Received<(typeof redPacketCalls)['letter/receiveredpacket']>

const claim = (context: Context, { redpacket_id, secret_code, purchase_id }: Claim) =>
  once(context, purchase_id, () => {
    const { db, user } = context
    return claimShare(context, user, expectPacket(db, user, redpacket_id, secret_code))
  })

export const redPackets = serve(redPacketCalls, {
  'letter/sendredpacket': (context, { session_code, purchase_id, send_money, ...looks }) => {
    const { db, user, origin } = context
    const { number, luckwords, face_gif: cover } = looks
    const face_gif = cover ? jsonOf(cover, placeOf, origin) : ''
    const filling = { cents: Math.round(send_money * 100), number, luckwords, face_gif }
    const wrap = () => {
      expectGroupOf(db, user, session_code)
      return wrapPacket(context, user, { session_code }, filling)
    }
    return once(context, purchase_id, wrap, (id) => unwrapPacket(context, user, id, filling))
  },

  'letter/openredpacket': (context, { redpacket_id, secret_code }) =>
    packetRecord(context, expectPacket(context.db, context.user, redpacket_id, secret_code)),
  'letter/receiveredpacket': claim,
  'letter/receivecrowdredpacket': claim,
})
