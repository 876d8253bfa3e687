import { HOST_SEAT, RoomTemplate, SONG_SEATS } from '#contract/rooms'
import type { RoomRow } from './rooms'

// In what the kinds of rooms differ: which seats they offer, where one can be heard, and what that costs.

interface SeatRules {
  /** The seats on offer, beside the host's. */
  places: (room: RoomRow['room']) => number[]
  /** An open microphone costs money: so much a minute. */
  paid?: boolean
  /** Whoever can't pay for a minute may not even sit down. */
  solvent?: boolean
  /** The host may have another seat, too. */
  both?: boolean
  /** Nobody sits down: who runs the room has a place as long as the microphone is open. */
  seatless?: boolean
  /** The only places with a microphone, where not all have one. */
  microphones?: number[]
}

const { singer, guest } = SONG_SEATS
const first = ({ wheat_num }: RoomRow['room']) => Array.from({ length: wheat_num }, (_, place) => place)

/** By the template of a room. */
const seatRules: Record<number, SeatRules> = {
  [RoomTemplate.base]: { places: first, paid: true },
  [RoomTemplate.chat]: { places: first, paid: true, solvent: true },
  [RoomTemplate.podcast]: { places: first, both: true, microphones: [HOST_SEAT] },
  /** Five seats are for listeners. */
  [RoomTemplate.song]: {
    places: () => [0, 1, 2, 3, 4, singer, guest],
    both: true,
    microphones: [HOST_SEAT, singer, guest],
  },
  [RoomTemplate.solo]: { places: () => [], seatless: true },
  /** Nobody speaks. */
  [RoomTemplate.wish]: { places: () => [], microphones: [] },
}

export const rulesOf = ({ category }: RoomRow) => seatRules[category.template_id]!
export const hasMicrophone = (row: RoomRow, place: number) =>
  rulesOf(row).microphones?.includes(place) ?? true
