import type { Answer } from '../call'

// A promotion link belongs to whoever asks for it, and whoever buys through it, its owner gets the rebate.

/** What an answer passed on from outside holds in place of its data when it has failed. */
export interface OutsideFailure {
  error_response: { sub_msg: string }
}

/** Such an answer can come with any `code`. */
export const isOutsideFailure = (data: unknown): data is OutsideFailure =>
  !!(data as Partial<OutsideFailure> | null)?.error_response

/** Why a call has failed: of Pinduoduo's goods, "dataoke/tbmiao" or "jtt/subsidygoods" in the words of that service. */
export const failureOf = ({ msg, data }: Pick<Answer<unknown>, 'msg' | 'data'>) =>
  isOutsideFailure(data) ? data.error_response.sub_msg : msg

/**
 * The web page behind an address that a shop's app opens, for what stands in for that app. The address of a web page
 * leads to itself.
 */
export function pageBehind(address: string) {
  if (/^https?:/.test(address)) return address
  const params = address.split('?params=')[1]
  if (params) return (JSON.parse(decodeURI(params)) as { url: string }).url
  return new URLSearchParams(address.split('?')[1]).get('launch_url') ?? undefined
}
