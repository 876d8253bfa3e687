import type { Room } from '#contract/rooms'
import type { Component } from 'vue'
import IconCity from '~icons/mingcute/building-4-fill'
import IconRandom from '~icons/mingcute/flash-fill'
import IconFriends from '~icons/mingcute/heart-hand-fill'
import IconTalent from '~icons/mingcute/mic-2-fill'

/** Whom a random match may find; nothing for anybody. */
export interface Wish {
  city_code?: string
  skill_random?: number
  friend_random?: number
}

export interface Battle {
  title: string
  subtitle: string
  icon: Component
  colours: string
  /** The rooms to choose from, and the same for a random match. Without them, everybody takes part. */
  among?: {
    path: 'soundroom/samecity' | 'soundroom/skillanchor' | 'soundroom/getcare'
    wish: (room: Room) => Wish
  }
}

/** The ways to find an opponent. */
export const battles: Battle[] = [
  {
    title: '随机对战',
    subtitle: '全民对战 就是干',
    icon: IconRandom,
    colours: '#ff5c8a, #ff8a5c',
  },
  {
    title: '同城对战',
    subtitle: '近距离 更刺激',
    icon: IconCity,
    colours: '#4f7cff, #6fb1ff',
    among: { path: 'soundroom/samecity', wish: ({ city_code }) => ({ city_code: city_code || undefined }) },
  },
  {
    title: '才艺对战',
    subtitle: '秀才艺 更有范儿',
    icon: IconTalent,
    colours: '#8a5cff, #c07bff',
    among: { path: 'soundroom/skillanchor', wish: ({ categroy_id }) => ({ skill_random: categroy_id }) },
  },
  {
    title: '好友对战',
    subtitle: '真友情 安排',
    icon: IconFriends,
    colours: '#ff9f43, #ffc555',
    among: { path: 'soundroom/getcare', wish: ({ creator_id }) => ({ friend_random: creator_id }) },
  },
]
