import { spawn } from 'node:child_process'
import { createCipheriv } from 'node:crypto'
import { once } from 'node:events'
import { cp, mkdtemp, rm } from 'node:fs/promises'
import { createServer, type AddressInfo } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { AnswerOf, Call, Sent } from '#contract/call'
import type { AppCalls, ShopCalls } from '#contract/calls'
import type { deskCalls } from '#contract/desk'
import type { paymentCalls } from '#contract/money'
import { settings } from '../server/settings'

/** What all sample accounts have. */
const samplePassword = 'wenlo2026'

export async function freePorts() {
  const probes = Array.from({ length: 3 }, () => createServer().listen(0))
  await Promise.all(probes.map((probe) => once(probe, 'listening')))
  const ports = probes.map((probe) => (probe.address() as AddressInfo).port)
  await Promise.all(probes.map((probe) => once(probe.close(), 'close')))
  return ports as [number, number, number]
}

/** Starts the server's process; rejects with what it printed when it ends at once. */
export function launch([port, chatPort, roomPort]: [number, number, number], folder: string, log: string[]) {
  const ports = { PORT: `${port}`, CHAT_PORT: `${chatPort}`, ROOM_PORT: `${roomPort}` }
  const server = spawn(process.execPath, [process.env.SERVER_FILE!], {
    env: { ...process.env, ...ports, DATA_FOLDER: folder },
  })
  return new Promise<typeof server>((resolve, reject) => {
    server.stderr.on('data', (text) => log.push(String(text)))
    server.stdout.on('data', (text) => {
      log.push(String(text))
      if (String(text).includes('is ready')) resolve(server)
    })
    server.once('exit', () => reject(new Error(`The server did not start:\n${log.join('')}`)))
  })
}

/** A server of its own for one test: a copy of the sample world, free ports, a folder that is removed at the end. */
export async function startServer(world = process.env.SAMPLE_WORLD!) {
  const folder = await mkdtemp(join(tmpdir(), 'wenlo-test-'))
  await cp(world, folder, { recursive: true })
  const log: string[] = []
  let ports = await freePorts()
  let running = await launch(ports, folder, log).catch(async () => {
    // Somebody else was faster to take a port.
    ports = await freePorts()
    return launch(ports, folder, log)
  })
  let stopped = false
  const address = `http://localhost:${ports[0]}`

  function caller<Calls extends Record<keyof Calls, Call>>(root: string, token = '') {
    return async <Path extends keyof Calls & string>(path: Path, fields: Sent<Calls[Path]>) => {
      const headers = { token, 'content-type': 'application/json' }
      const body = JSON.stringify(fields)
      const response = await fetch(`${address}${root}/${path}`, { method: 'POST', headers, body })
      const answer = (await response.json()) as AnswerOf<Calls[Path]>
      if (answer.code !== 1) throw new Error(`${path} answered ${response.status}: ${answer.msg}`)
      return answer.data
    }
  }
  const desk = caller<typeof deskCalls>('/desk/api')
  const call = caller<AppCalls>('/api')

  /** The code in the newest SMS to a number. */
  async function smsCode(mobile: string) {
    const [sms] = await desk('sms', { mobile })
    if (!sms) throw new Error(`No SMS was sent to ${mobile}`)
    return sms.code
  }

  async function login(account: string) {
    if (/^\d+$/.test(account)) {
      await call('user/sendcaptcha', { mobile: account, event: 'rlogin' })
      return call('user/captchalogin', { mobile: account, captcha: await smsCode(account) })
    }
    const cipher = createCipheriv('aes-128-cbc', settings.certKey, settings.certIv)
    const password = cipher.update(samplePassword, 'utf8', 'base64') + cipher.final('base64')
    return call('user/login', { account, password })
  }

  return {
    address,
    /** What the server has printed. */
    log,
    /** Calls the desk: `await server.desk('clock', { forward: 60 })`. */
    desk,
    /** The payment apps. */
    payment: caller<typeof paymentCalls>('/outside/payment'),
    smsCode,
    /** Signs a sample account in by its user name, or anybody by phone number; a new number is a new user. */
    async signIn(account: string) {
      const { userinfo } = await login(account)
      const call = caller<AppCalls>('/api', userinfo.token)
      return {
        userinfo,
        call,
        shop: caller<ShopCalls>('/shop/api', userinfo.token),
        /** Gives the user star coins. */
        earn: (amount: number) => desk('coins', { waste_id: userinfo.waste_id, amount }),
        /** The user's star coins. */
        balance: async () => (await call('ucenter/account', {})).account_money,
      }
    },
    /** Whether the test has stopped it, if only for a while. */
    wasStopped: () => stopped,
    async stop() {
      stopped = true
      running.kill()
      await once(running, 'exit')
    },
    async startAgain() {
      running = await launch(ports, folder, log)
    },
    async remove() {
      if (running.exitCode === null && running.signalCode === null) await this.stop()
      await rm(folder, { recursive: true })
    },
  }
}

export type Server = Awaited<ReturnType<typeof startServer>>
export type SignedIn = Awaited<ReturnType<Server['signIn']>>
