import type { Received } from '#contract/call'
import { redPacketCalls } from '#contract/redPackets'
import { once } from '../rules/purchases'
import { claimShare, expectPacket, packetRecord } from '../rules/redPackets'
import { type Context, serve } from '../serve'

type Claim = Received<(typeof redPacketCalls)['letter/receiveredpacket']>

const claim = (context: Context, { redpacket_id, secret_code, purchase_id }: Claim) =>
  once(context, purchase_id, () => {
    const { db, user } = context
    return claimShare(context, user, expectPacket(db, user, redpacket_id, secret_code))
  })

export const redPackets = serve(redPacketCalls, {
  'letter/openredpacket': (context, { redpacket_id, secret_code }) =>
    packetRecord(context, expectPacket(context.db, context.user, redpacket_id, secret_code)),
  'letter/receiveredpacket': claim,
  'letter/receivecrowdredpacket': claim,
})
