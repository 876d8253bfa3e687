const address = new URLSearchParams(location.search)

/** One phone, one name: `?phone=NAME` in the address. All that a phone stores is kept under it. */
export const phoneName = address.get('phone') || 'A'
