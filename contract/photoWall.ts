// Rules of the photo sets and of the wall that shows them, which the phone knows too.

/** So many photos a set can hold. */
export const MOST_PHOTOS = 100

/** What another refresh of the wall costs, in star coins. */
export const REFRESH_PRICE = 2

/** What the wall's filter can ask for: the values of `gender`, which differ from those of the records. */
export const WallGender = { woman: 0, man: 1, secret: 2 } as const
