import type { AppCalls, ShopCalls } from '#contract/calls'
import type { AnswerOf, Call, Sent } from '#contract/call'
import { learnTime } from '@/kit/clock'
import { clearStored, readStored } from '@/kit/storage'
import { ask, question, showToast } from '@/kit/messages'
import { opening, relaunch, topPage } from '@/kit/pages'
import { request, type Reply } from '@/kit/request'
import { appServer, shopServer } from '@/settings'
import { messageOf, noData, ServerFailure } from './failures'
import { orTell, visit } from './navigation'
import { useSession } from './session'

type Method = 'get' | 'post'
type Data = Record<string, unknown>
type Answered<C extends Call> = Promise<AnswerOf<C>>

/** What may be called without a session. */
const openPaths = new Set([
  'user/login',
  'user/wxlogin',
  'user/register',
  'user/index',
  'user/wechatuser',
  'user/univerify',
  'user/appwxlogin',
  'common/check',
  'common/idea',
  'common/addidea',
  'user/sendcaptcha',
  'user/captchalogin',
])

const session = useSession()

const loginPage = '/pages/login/login'

function openLogin() {
  // A page below the login page may be calling, while the user is typing there.
  if ((opening.value || `/${topPage()?.route.path}`) === loginPage) return
  void orTell(relaunch(loginPage))
}

async function transport(url: string, method: Method, data: Data) {
  const asked = Date.now()
  const reply = await request(url, {
    method,
    data,
    header: {
      'content-type': 'application/json; charset=UTF-8',
      Accept: 'application/json, text/plain, */*',
      Token: session.userInfo.value.token || '',
      'X-Requested-With': 'XMLHttpRequest',
    },
  })
  learnTime(reply.date, asked)
  return reply
}

/** A part of what is sent by calls that don't say which app they come from. */
export const noPlatform = { platform: undefined }

const toApp = (path: string, method: Method, data: Data) =>
  transport(`${appServer}/api/${path}`, method, { platform: 'myapp', ...data })

/** The catalogues of the shop server, by the start of their paths. Their calls also name them in the data. */
const catalogues = { 'jtt/': 'jtt', 'dataoke/': 'tb', 'vendor/vendor/': 'pdd', 'mzktask/': 'mzk' }

function toShop(path: string, method: Method, data: Data) {
  const platform = Object.entries(catalogues).find(([start]) => path.startsWith(start))?.[1]
  return transport(`${shopServer}/api/${path}`, method, { platform, ...data })
}

/**
 * Calls the app server and reacts to failures itself: a lapsed session leads to the login page, a failed server is
 * told in a modal. Resolves with the answer, whose `code` the caller checks; rejects after a failure that the
 * user has been told of, and when no answer came.
 */
export function $http<P extends keyof AppCalls>(path: P, method: Method, data: Sent<AppCalls[P]>) {
  return reacting(toApp, path, method, data) as Answered<AppCalls[P]>
}

/** Calls the shop server and reacts in the same way. */
export function $shop<P extends keyof ShopCalls>(path: P, method: Method, data: Sent<ShopCalls[P]>) {
  return reacting(toShop, path, method, data) as Answered<ShopCalls[P]>
}

async function reacting(send: typeof toApp, path: string, method: Method, data: Data) {
  if (!openPaths.has(path) && !session.hasLogin.value) {
    showToast('登陆失效', { duration: 2000 })
    setTimeout(openLogin, 500)
    throw new ServerFailure(401, undefined)
  }
  const { token } = session.userInfo.value
  const reply = await send(path, method, data)
  return reply.statusCode === 200 ? readBody(reply) : fail(reply, token)
}

/** A server that is down fails all calls of a page at once. The user confirms one message, not each. */
function tell(content: string) {
  if (question.value?.content !== content) void ask({ content, cancel: false })
}

/** `token` is the one that the call was sent with. */
function fail({ statusCode, data }: Reply, token: string) {
  if (statusCode >= 400 && statusCode <= 402) {
    // A late answer: that session has ended already, and the user knows.
    if (token !== session.userInfo.value.token) throw new ServerFailure(statusCode, data)
    if (session.lapse()) {
      showToast(`登陆失效${statusCode}`, { duration: 2000 })
      // In another window of the browser somebody may have signed in since.
      if (readStored('userInfo')?.token === token) clearStored()
      openLogin()
      throw new ServerFailure(statusCode, data)
    }
  }
  tell(messageOf(data) ?? (statusCode === 501 ? '数据格式错误' : `${statusCode}数据格式错误`))
  throw new ServerFailure(statusCode, data, noData)
}

/** Only the shop server answers a `status`. */
function readBody(reply: Reply) {
  const body = reply.data as { status?: number } | null
  const status = body?.status ?? 1
  const msg = messageOf(body)

  if (status === -10020) {
    showToast('请先设置支付密码', { duration: 3000 })
    setTimeout(() => void visit('/pages/userinfo/edit', { query: { type: 'paypwd' } }), 3000)
    throw new ServerFailure(reply.statusCode, reply.data)
  }
  if (status === -10000) {
    session.logout()
    clearStored()
    showToast('token失效重新登录', { duration: 3000 })
  }
  if (status < 1 && msg) {
    tell(msg)
    if (status !== -10010) throw new ServerFailure(reply.statusCode, reply.data, noData)
  }
  return body
}

/**
 * Calls the app server and leaves every reaction to the caller: resolves with the answer of a working server,
 * rejects for anything else.
 */
export async function direct<P extends keyof AppCalls>(path: P, method: Method, data: Sent<AppCalls[P]>) {
  const reply = await toApp(path, method, data)
  if (reply.statusCode !== 200)
    throw new ServerFailure(reply.statusCode, reply.data, messageOf(reply.data) || noData)
  return reply.data as AnswerOf<AppCalls[P]>
}
