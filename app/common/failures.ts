import type { Answer } from '#contract/call'
import { failureOf, isOutsideFailure } from '#contract/shop/outside'
import { showToast } from '@/kit/messages'
import { NoAnswer } from '@/kit/request'

export const noData = '获取数据异常'

/** A server that failed. */
export class ServerFailure extends Error {
  constructor(
    readonly statusCode: number,
    readonly data: unknown,
    /** What the user has yet to hear of it. */
    readonly untold = '',
  ) {
    super(`The server answered ${statusCode}`)
  }
}

/** What a server says to the user. */
export function messageOf(body: unknown) {
  const msg = (body as { msg?: unknown } | null)?.msg
  return typeof msg === 'string' ? msg : undefined
}

/**
 * The data of a call that succeeds: `const data = await dataOrTell($http(…))`. Otherwise the user reads why there is
 * none, also in an outside shop's own words, or `refusal` in place of all that.
 */
export async function dataOrTell<Data>(call: Promise<Answer<Data>>, refusal?: string) {
  const answer = await call
  if (answer.code === 1 && !isOutsideFailure(answer.data)) return answer.data
  showToast(refusal ?? (failureOf(answer) || noData))
}

/** The same for what a shop server gives with any `code` but 0. */
export async function dataUnlessZero<Data>(call: Promise<Answer<Data>>) {
  const { code, data } = await call
  return code && data && !isOutsideFailure(data) ? data : dataOrTell(call)
}

/** Resolves whether a call succeeds. Otherwise the user reads why not, for a little longer than other notices. */
export async function succeeds(call: Promise<Answer<unknown>>) {
  const { code, msg } = await call
  if (code !== 1) showToast(msg, { duration: 2000 })
  return code === 1
}

/** The data of a call that not every server knows. There the user goes on without it, and reads nothing of that. */
export async function dataIfAny<Data>(call: Promise<Answer<Data>>) {
  try {
    const answer = await call
    return answer.code === 1 ? answer.data : undefined
  } catch (failure) {
    if (!(failure instanceof ServerFailure)) throw failure
  }
}

/** The answer of a call. Where the server failed, it is a refusal that the caller tells as any other. */
export const orRefusal = (call: Promise<Answer<unknown>>): Promise<Pick<Answer<unknown>, 'code' | 'msg'>> =>
  call.catch((failure: unknown) => {
    if (!(failure instanceof ServerFailure)) throw failure
    return { code: 0, msg: '操作失败!' }
  })

/** Where every failure ends that no caller handles. */
export function endFailure(failure: unknown) {
  if (failure instanceof NoAnswer) showToast(failure.message)
  else if (failure instanceof ServerFailure) showToast(failure.untold)
  else {
    console.error(failure)
    // Signing in, or opening a chat, would seem to do nothing.
    if (failure instanceof DOMException && failure.name === 'QuotaExceededError')
      showToast('浏览器的存储空间已满，请清理后重试')
  }
}
