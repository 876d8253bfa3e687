/** What can be marked: the values of `classify`. */
export const Mark = { likePost: 0, follow: 1, likeMapMessage: 6, likeVideo: 9, collectVideo: 11 } as const
