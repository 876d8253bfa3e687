import { test as base, expect, type FileChooser, type Locator, type Page, type Route } from '@playwright/test'
import type { AppCalls, ShopCalls } from '#contract/calls'
import type { Device } from '@/kit/device'
import { startServer, type Server } from './server'

export { expect }

/**
 * What the user of a phone sees now: the page on top and whatever lies over it. Look for texts and buttons in
 * it as in any locator; `phone.page()` is the browser's page.
 */
export type Phone = Locator

const leaving = '[class*="-leave-active"]'
/** Covered and leaving pages are out of reach. */
const seen = `#app > :not([inert], ${leaving}), body > :not(#app, ${leaving})`
/** Pages, popups and questions on their way: a tap would miss them, or what they cover. */
const moving = `:is([data-page], .van-popup, .van-overlay, .shade):is([class*="-enter-active"], ${leaving}), .settling`

interface Fixtures {
  server: Server
  /** Opens a phone on the login page; with an account on that user's own page. */
  openPhone: (name: string, account?: string) => Promise<Phone>
  /** A phone that nobody has signed in on. */
  phone: Phone
}

export const test = base.extend<Fixtures>({
  // Playwright reads the fixtures a fixture needs from its first parameter.
  // eslint-disable-next-line no-empty-pattern
  server: async ({}, use, info) => {
    const server = await startServer()
    await use(server)
    if (info.status !== info.expectedStatus) await info.attach('server.log', { body: server.log.join('') })
    await server.remove()
  },

  openPhone: async ({ context, server }, use) => {
    const errors: string[] = []
    await context.addInitScript(keepToasts)
    await use(async (name, account) => {
      const page = await context.newPage()
      // Whatever a test does or expects waits until all stands still, as a user does.
      await page.addLocatorHandler(page.locator(moving).first(), async () => {})
      collectErrors(page, name, server, errors)
      if (account) await signIn(page, name, server, account)
      await page.goto(`${server.address}/?phone=${name}`)
      await expect(
        page.locator(`[data-page="${account ? 'pages/user/user' : 'pages/login/login'}"]`),
      ).toBeVisible()
      return page.locator(seen)
    })
    // Calls that are still under way fail when the server ends.
    for (const page of context.pages()) await page.unrouteAll({ behavior: 'ignoreErrors' })
    expect(errors, 'errors in the browser').toEqual([])
  },

  phone: async ({ openPhone }, use) => use(await openPhone('A')),
})

/** Opens a page as the list on the desk would: `openPage(phone, '/pages/set/rule?code=policy')`. */
export async function openPage(phone: Phone, address: string) {
  const [path] = address.slice(1).split('?')
  const pages = phone.page().locator(`[data-page="${path}"]:not([class*="-leave-active"])`)
  const below = await pages.count()
  await phone.page().evaluate((open) => {
    const name = new URLSearchParams(location.search).get('phone')
    new BroadcastChannel(`wenlo/${name}`).postMessage({ open })
  }, address)
  await expect(pages, `opens ${address}`).toHaveCount(below + 1)
}

/** Taps what never stands still, such as a gift that floats. */
export const tapMoving = (button: Locator) => button.click({ force: true })

/** Taps twice at one place, by the clock of the page and as slowly as a double tap can be. */
export async function tapTwice(button: Locator, pause = 400) {
  // What has just closed still shields the place.
  await button.click({ trial: true })
  const { x, y, width, height } = (await button.boundingBox())!
  await button.evaluate(
    async (_, { x, y, pause }) => {
      const init = { bubbles: true, clientX: x, clientY: y }
      for (const rest of [pause, 0]) {
        const thing = document.elementFromPoint(x, y)!
        for (const type of ['pointerdown', 'click']) thing.dispatchEvent(new PointerEvent(type, init))
        await new Promise((resolve) => setTimeout(resolve, rest))
      }
    },
    { x: x + width / 2, y: y + height / 2, pause },
  )
}

/**
 * All toasts since the phone was last loaded, also those that are gone:
 * `await expect(toasts(phone)).toContainText(['已复制'])`
 */
export const toasts = (phone: Phone) => phone.page().locator('#toasts > li')

/** Runs in the browser. On a busy machine a toast may be gone before a test looks for it. */
function keepToasts() {
  const list = document.createElement('ol')
  list.id = 'toasts'
  list.hidden = true
  // The next toast can come with the same text while the last one still fades.
  const shown = new WeakMap<Element, string>()
  new MutationObserver(() => {
    for (const toast of document.querySelectorAll('[role=alert]')) {
      const text = toast.textContent.trim()
      if (!text || shown.get(toast) === text) continue
      shown.set(toast, text)
      list.append(Object.assign(document.createElement('li'), { textContent: text }))
      document.documentElement.append(list)
    }
  }).observe(document, { subtree: true, childList: true, characterData: true })
}

/** Keeps the answers of a call, or the next few of them, from the phone until the returned function is called. */
export async function holdBack(phone: Phone, path: keyof AppCalls | keyof ShopCalls, times?: number) {
  let letThrough = () => {}
  const held = new Promise<void>((resolve) => (letThrough = resolve))
  const hold = async (route: Route) => {
    await held
    await route.continue()
  }
  await phone.page().route(`**/api/${path}*`, hold, { times })
  return letThrough
}

/** Lets a request reach the server, and its answer only the test; once more if a line was just closing. */
export const fetchAnswer = (route: Route) => route.fetch({ maxRetries: 3 })

/** Lets the next call of a path, or the next few, reach the server, whose answer never comes. */
export async function loseAnswer(phone: Phone, path: keyof AppCalls | keyof ShopCalls, times = 1) {
  const lose = async (route: Route) => {
    await fetchAnswer(route)
    await route.abort('internetdisconnected')
  }
  await phone.page().route(`**/api/${path}*`, lose, { times })
}

/** Changes the phone as the desk beside it would: `setDevice(phone, { system: 'ios' })`. */
export async function setDevice(phone: Phone, change: Partial<Device>) {
  await phone.page().evaluate((change) => {
    const key = `wenlo/${new URLSearchParams(location.search).get('phone')}/device`
    localStorage.setItem(key, JSON.stringify({ ...JSON.parse(localStorage.getItem(key)!), ...change }))
    dispatchEvent(new StorageEvent('storage', { key }))
  }, change)
}

/** Grants all that the app may ask for: `setDevice(phone, { permissions })`. */
export const permissions = [
  'ACCESS_FINE_LOCATION',
  'ACCESS_COARSE_LOCATION',
  'READ_EXTERNAL_STORAGE',
  'CAMERA',
  'CALL_PHONE',
  'RECORD_AUDIO',
].map((name) => `android.permission.${name}`)

/** Taps buttons one after the other, such as the keys of a keypad: `press(phone, '1', '0', '确认')`. */
export async function press(place: Locator, ...names: string[]) {
  for (const name of names) await place.getByRole('button', { name, exact: true }).click()
}

/** Taps what opens the phone's album, and chooses there: `chooseFiles(button, 'server/assets/pictures/my-cat.jpg')`. */
export async function chooseFiles(button: Locator, files: Parameters<FileChooser['setFiles']>[0]) {
  const album = button.page().waitForEvent('filechooser')
  await button.click()
  await (await album).setFiles(files)
}

interface Place {
  x: number
  y: number
}

async function useFinger(phone: Phone) {
  const fingers = await phone.page().context().newCDPSession(phone.page())
  return (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: Place[]) =>
    fingers.send('Input.dispatchTouchEvent', { type, touchPoints })
}

/** Holds a finger on something for longer than a tap, and lets go there. */
export async function holdFinger(button: Locator) {
  await button.click({ trial: true })
  const { x, y, width, height } = (await button.boundingBox())!
  const touch = await useFinger(button)
  await touch('touchStart', { x: x + width / 2, y: y + height / 2 })
  await button.page().waitForTimeout(700)
  await touch('touchEnd')
}

/** Moves a finger over the screen: `moveFinger(phone, { x: 5, y: 400 }, { x: 220, y: 400 })`. */
export async function moveFinger(phone: Phone, from: Place, to: Place) {
  const touch = await useFinger(phone)
  await touch('touchStart', from)
  for (const part of [0.3, 0.6, 1])
    await touch('touchMove', { x: from.x + (to.x - from.x) * part, y: from.y + (to.y - from.y) * part })
  await touch('touchEnd')
}

/** Waits until a recorder has run for so many seconds. It shows each for a second only, which a busy machine may miss. */
export const untilRecorded = (place: Locator | Page, seconds: number) =>
  expect
    .poll(async () => {
      const times = await place.getByText(/^\d\d\.\d\d$/).allTextContents()
      return Math.max(...times.map((time) => Number(time.replace('.', ''))))
    })
    .toBeGreaterThanOrEqual(seconds)

/** Speaks for five seconds into the recorder that is open, and keeps the take. */
export async function recordVoice(phone: Phone) {
  const { mouse } = phone.page()
  await phone.getByRole('button', { name: '长按录音' }).hover()
  await mouse.down()
  await untilRecorded(phone, 5)
  await mouse.up()
  await phone.getByRole('button', { name: '确认' }).click()
}

/** Lays the session into the phone's storage before the app first starts there, but not when it starts again. */
async function signIn(page: Page, name: string, server: Server, account: string) {
  const { userinfo } = await server.signIn(account)
  await page.addInitScript(
    ([key, session]) => {
      // Documents inside the app have no storage.
      if (self !== top || sessionStorage.getItem(key)) return
      sessionStorage.setItem(key, 'laid')
      localStorage.setItem(key, session)
    },
    [`wenlo/${name}/app/userInfo`, JSON.stringify(userinfo)] as const,
  )
}

function collectErrors(page: Page, name: string, server: Server, errors: string[]) {
  page.on('pageerror', (error) => errors.push(`${name}: ${error.stack}`))
  page.on('console', (message) => {
    const text = message.text()
    // The app itself reacts to a lapsed session, a refused file or socket (of a call that has just ended), and a
    // network or server that the test has stopped.
    const meant =
      /status of (401|422|429)|HTTP Authentication failed|INTERNET_DISCONNECTED/.test(text) ||
      (server.wasStopped() && /failed/i.test(text))
    if (message.type() === 'error' && !meant) errors.push(`${name}: ${text} ${message.location().url}`)
  })
}
