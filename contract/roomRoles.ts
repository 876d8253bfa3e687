/** Who runs a room: the values of `group_id`. */
export const RoomGroup = { owner: 7, manager: 10, operator: 11 } as const

/** What somebody is in a room. Whoever has no role there has none of the fields. */
export interface RoomRole {
  /** One of `RoomGroup`. */
  group_id: number
  /** What others pay for the user's service. */
  unit_price: number
  /** What a minute with an open microphone costs the user. */
  use_wheat_money: number
}

/** Owner and managers. */
export const isRoomStaff = (role?: Partial<RoomRole>) =>
  role?.group_id === RoomGroup.owner || role?.group_id === RoomGroup.manager
