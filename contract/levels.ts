/** A level that points have led to. Its pictures ship with the app server. */
export interface Level {
  id: number
  title: string
  /** The first and the last number of points that belong to it. */
  min_number: number
  max_number: number
  level_logo: string
  /** A small badge. */
  level_sign: string
}

/** Nobility in chat rooms, as its own page shows it. */
export interface ChatroomLevel extends Level {
  /** A path in the bucket. */
  avatar: string
  privilege: { title: string; describe: string }[]
}
