import { showToast } from '@/kit/messages'
import { NoAnswer } from '@/kit/request'

/** A server that failed. The user has been told already. */
export class ServerFailure extends Error {
  constructor(
    readonly statusCode: number,
    readonly data: unknown,
  ) {
    super(`The server answered ${statusCode}`)
  }
}

/** Where every failure ends that no caller handles. */
export function endFailure(failure: unknown) {
  if (failure instanceof NoAnswer) showToast(failure.message)
  else if (!(failure instanceof ServerFailure)) console.error(failure)
}
