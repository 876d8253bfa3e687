/** One phone, one name: `?phone=NAME` in the address. All that a phone stores is kept under it. */
export const phoneName = new URLSearchParams(location.search).get('phone') || 'A'

/** The desk and large screens show a phone in a frame. It can't be turned there, and shares the history around it. */
export const isFramed = self !== top
