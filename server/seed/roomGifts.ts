import { eq } from 'drizzle-orm'
import type { Work } from '../database'
import { talkOn } from '../rules/money/ledger'
import { endVoice, startVoice } from '../rules/room/microphones'
import { dispatch, giveToPeople, giveToRoom } from '../rules/room/roomGifts'
import { roleIn } from '../rules/room/rooms'
import { leaveSeats, takeSeat } from '../rules/room/seats'
import { gifts } from '../tables/gifts'
import { rowsOf } from '../textTable'
import { recharge } from './money'
import type { Happening } from './past'
import { peopleByName } from './people'

/**
 * Given to a room so many `hours` ago. What is ordered of certain people names them; other orders are dispatched to
 * somebody an hour later, or still wait.
 */
const given = rowsOf('hours room who gift number way workers')`
  790 | 10002 | tangtang | microphone | 1  | order    | linxiaoxi
  700 | 10001 | azhou    | rose       | 9  |          |
  655 | 10001 | muzi     | lollipop   | 5  |          |
  610 | 32891 | shanfeng | beer       | 2  |          |
  560 | 10001 | yifan    | coffee     | 1  | dispatch | xiayu
  505 | 20001 | anan     | microphone | 3  | dispatch | tangtang chenmo
  480 | 20001 | laowu    | balloon    | 2  |          |
  430 | 10008 | guoguo   | kiss       | 10 |          |
  388 | 32891 | muqing   | cake       | 1  |          |
  350 | 32891 | anan     | coffee     | 1  | order    | linxiaoxi
  322 | 30001 | miantuan | heart      | 3  |          |
  300 | 10001 | dapeng   | bear       | 1  |          |
  260 | 10005 | xiaoman  | rose       | 66 |          |
  231 | 40001 | jiangnan | bouquet    | 2  |          |
  205 | 32891 | yuanyuan | rose       | 30 |          |
  180 | 60001 | haoran   | beer       | 4  |          |
  152 | 10001 | kaikai   | microphone | 2  | dispatch | nannan
  121 | 10008 | aqi      | heart      | 1  |          |
  97  | 10001 | azhou    | fireworks  | 1  |          |
  74  | 32891 | beichen  | microphone | 2  | dispatch | xiayu azhou
  50  | 10008 | nannan   | microphone | 2  | order    | linxiaoxi
  39  | 10001 | muqing   | rose       | 10 |          |
  28  | 32891 | zhizhi   | lollipop   | 6  |          |
  20  | 10008 | jiangnan | coffee     | 1  | wait     |
  11  | 32891 | dapeng   | microphone | 1  | wait     |
  6   | 10001 | shanfeng | coffee     | 2  | wait     |
  3   | 10001 | yuanyuan | kiss       | 2  |          |
`

/** Spoke in a room for so many `minutes`, so many `hours` ago. */
const talks = rowsOf('hours room who minutes')`
  812 | 10001 | linxiaoxi | 6
  402 | 10011 | linxiaoxi | 4
  60  | 10001 | linxiaoxi | 3
`

/** What was given and ordered in voice rooms, and who has spoken there. */
export function roomLife(): Happening[] {
  const presents = given.flatMap(({ hours, room, who, gift: gift_id, number, way, workers }): Happening[] => {
    const [minutes, room_num] = [Number(hours) * 60, Number(room)]
    const choice = { gift_id, number: Number(number) }
    const namedIn = ({ db }: Work) => workers.split(' ').map((name) => peopleByName(db).get(name)!)
    let id: number

    function give(work: Work) {
      const from = peopleByName(work.db).get(who)!
      const { price } = work.db.select().from(gifts).where(eq(gifts.gift_id, gift_id)).get()!
      recharge(work, from, price * choice.number)
      if (way !== 'order') id = giveToRoom(work, from, room_num, choice, !!way)
      else
        giveToPeople(
          work,
          from,
          room_num,
          choice,
          namedIn(work).map(({ waste_id }) => waste_id),
        )
    }

    function send(work: Work) {
      const executor = namedIn(work).map((worker) => ({
        waste_id: worker.waste_id,
        number: 1,
        unit_price: roleIn(work.db, room_num, worker)!.unit_price,
      }))
      dispatch(work, room_num, id, executor)
    }
    const later = way === 'dispatch' ? [{ minutes: minutes - 60, happen: send }] : []
    return [{ minutes, happen: give }, ...later]
  })

  const spoken = talks.flatMap(({ hours, room, who, minutes }): Happening[] => {
    const [began, room_num] = [Number(hours) * 60, Number(room)]
    const speaker = (work: Work) => peopleByName(work.db).get(who)!
    return [
      {
        minutes: began,
        happen(work) {
          takeSeat(work, speaker(work), room_num, 0)
          startVoice(work, speaker(work), room_num)
        },
      },
      {
        minutes: began - Number(minutes),
        happen(work) {
          talkOn(work.db, Number(minutes) * 60)
          endVoice(work, speaker(work), room_num)
          leaveSeats(work, speaker(work), room_num)
        },
      },
    ]
  })
  return [...presents, ...spoken]
}
