/*
 * Replays red packets sent in private chats. Each row gives one happening for the sending and, if
 * the packet was opened, a second one for the claim; both share the variable `packet`. `relive`
 * must run the sending first, so `opened` has to be the smaller number of minutes.
 */
import { eq } from 'drizzle-orm'
import type { Cover } from '#contract/redPackets'
import type { Database, Work } from '../database'
import { membership, openConversation } from '../rules/chat/conversations'
import { book } from '../rules/money/ledger'
import { markRead, storeLetter } from '../rules/chat/letters'
import { claimShare, wrapPacket } from '../rules/chat/redPackets'
import { type Packet, red_packets } from '../tables/redPackets'
import { rowsOf } from '../textTable'
import type { Happening } from './past'
import { peopleByName } from './people'

/** Sent so many `minutes` ago, and opened by the other one so many minutes ago. */
const packets = rowsOf('sender receiver minutes cents number luckwords cover opened')`
  beichen   | azhou  | 2758 | 520 | 1 | 锅的运费，请收下 | cheers   | 2752
  linxiaoxi | anan   | 4456 | 188 | 1 | 画画辛苦啦       | cheers   | 4454
  tangtang  | chenmo | 680  | 666 | 2 | 排练加油         | festival
`

/** Red packets between two. The app sends them in groups only. */
export function sharedPackets(db: Database): Happening[] {
  const people = peopleByName(db)
  return packets.flatMap(({ luckwords, cover, opened, ...row }) => {
    const [from, to] = [people.get(row.sender)!, people.get(row.receiver)!]
    const [cents, number] = [Number(row.cents), Number(row.number)]
    const url = `/assets/play/gifs/${cover}.webp`
    const face_gif = JSON.stringify({ url, width: 50, height: 50, type: 1 } satisfies Cover)
    let packet: Packet

    function give(work: Work) {
      const talk = openConversation(work, from, to)
      // The sender gets exactly the cents that go into the packet, before it is wrapped, so the
      // gift needs no other money of theirs.
      book(work, { to: from, cents, reason: 'desk', memo: '平台赠送' })
      const packet_id = wrapPacket(work, from, talk, { cents, number, luckwords, face_gif })
      storeLetter(work, from, talk, { packet_id })
      // `wrapPacket` returns only the id, but `claimShare` wants the whole row.
      packet = db.select().from(red_packets).where(eq(red_packets.id, packet_id)).get()!
    }

    function open(work: Work) {
      const talk = openConversation(work, to, from)
      // The argument is worked out first: the share is claimed, and then the letter is stored with
      // the id of that claim.
      storeLetter(work, to, talk, { packet_id: packet.id, claim_id: claimShare(work, to, packet) })
      markRead(db, membership(db, to, talk.session_code))
    }

    const sent = { minutes: Number(row.minutes), happen: give }
    // Beichen's packet is sent at 2758 minutes and opened at 2752, six minutes later. The one from
    // tangtang has no time of opening, so both its shares stay unclaimed.
    return opened ? [sent, { minutes: Number(opened), happen: open }] : [sent]
  })
}
