import { showToast } from '@/kit/messages'
import { NoAnswer } from '@/kit/request'

/** A server that failed. */
export class ServerFailure extends Error {
  constructor(
    readonly statusCode: number,
    readonly data: unknown,
    /** The user knows already. */
    readonly told = true,
  ) {
    super(`The server answered ${statusCode}`)
  }
}

/** What a server says to the user. */
export function messageOf(body: unknown) {
  const msg = (body as { msg?: unknown } | null)?.msg
  return typeof msg === 'string' ? msg : undefined
}

/** Where every failure ends that no caller handles. */
export function endFailure(failure: unknown) {
  if (failure instanceof NoAnswer) showToast(failure.message)
  else if (!(failure instanceof ServerFailure)) console.error(failure)
  else if (!failure.told) showToast(messageOf(failure.data) ?? '服务器出错了，请稍后再试')
}
