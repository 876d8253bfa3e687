/** What is commented on: the values of `use_type`. */
export const Commented = { post: 0, map: 1, video: 3 } as const
