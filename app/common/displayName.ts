export interface Named {
  waste_id: number
  nickname?: string
  nickname_wechat?: string
}

/** The name that a user is shown with. */
export const displayName = (user: Named) => user.nickname || user.nickname_wechat || `用户_${user.waste_id}`
