import { useTimeoutFn } from '@vueuse/core'
import {
  computed,
  inject,
  markRaw,
  nextTick,
  onMounted,
  onUnmounted,
  reactive,
  ref,
  shallowReactive,
  watch,
  type Component,
  type InjectionKey,
} from 'vue'
import { inFront } from './background'
import { shieldFinger } from './fingerShield'
import { dropWithPage, takeBackKey } from './messages'
import { tellMissing } from './update'

// The page stack. Opening a page makes a new instance; covered pages stay alive, hidden.
// A page's setup is its load hook and finds the query in `pageQuery()`; Vue's `onUnmounted` is its unload
// hook. All other hooks are below.

export interface TitleButton {
  side: 'left' | 'right'
  /** A text, or a glyph of the icon font `font`. */
  text: string
  /** What a glyph stands for, to those who don't see it. */
  label?: string
  font?: 'iconfont' | 'yticon'
  dot?: boolean
  signType?: string
}

type Animation = 'slide-in-right' | 'slide-in-bottom' | 'fade-in' | 'none'

/** One row of the route table: a page and the window that the phone opens for it. */
export interface Route {
  path: string
  title?: string
  /** 'own': the page draws its own header. 'transparent': the bar lies over the page. */
  bar?: 'own' | 'transparent'
  barColor?: string
  barTextColor?: string
  buttons?: TitleButton[]
  /** The placeholder of a search field that only reports taps. */
  search?: string
  pullDown?: true
  animation?: Animation
  noBounce?: true
  noScrollbar?: true
  noBackSwipe?: true
}

export interface Page {
  id: number
  route: Route
  query: Record<string, string>
  title: string
  animation: Animation
  component: Component
  /** What the page exposes to the page above it. */
  instance: Record<string, unknown> | null
  backKey: (() => boolean | void)[]
  cover: (() => Promise<boolean>)[]
  pullDown: (() => unknown)[]
  scroll: ((top: number) => void)[]
  titleButton: ((button: TitleButton & { index: number }) => void)[]
  titleSearch: (() => void)[]
}

type Query = Record<string, string | number>
interface OpenOptions {
  /** Encoded here, decoded for `pageQuery`, and nowhere else. */
  query?: Query
  animation?: Animation
}

let routes: Route[] = []
let loaders: Record<string, () => Promise<{ default: Component }>> = {}
let guard = (path: string) => path
let lastId = 0

export const pages = shallowReactive<Page[]>([])
/** The address of the page that is being fetched. */
export const opening = ref('')
/** How pages move at the next change of the stack. */
export const movement = ref<Animation>('none')

/**
 * For this long after a page or window has opened or closed, the phone takes no taps: the second one of a double tap
 * was meant for what has just gone.
 */
const settlingTime = 300
export const { isPending: settling, start: settle } = useTimeoutFn(() => {}, settlingTime, {
  immediate: false,
})

export const topPage = () => pages.at(-1)

/** Every tap on a tab opens a page. So many of them stay drawn, and the others only hold what goes on in them. */
const DRAWN = 10
/** Pages are numbered in the order in which they lie. */
export const isFar = ({ id }: Page) => id < (pages.at(-DRAWN)?.id ?? 0)

/**
 * The route table, and for each built page the function that fetches it. Whatever is to be opened, `guardPath` answers
 * the path of the page that opens, or throws an error with a message for the user.
 */
export function definePages(table: Route[], built: typeof loaders, guardPath = guard) {
  routes = table
  loaders = built
  guard = guardPath
}

function readQuery(text: string) {
  const pairs = text.split('&').filter(Boolean)
  return Object.fromEntries(
    pairs.map((pair) => {
      const [name = '', value = ''] = pair.split(/=(.*)/s)
      return [name, decode(value)]
    }),
  )
}

function decode(value: string) {
  try {
    return decodeURIComponent(value)
  } catch {
    // Not encoded: a "%" stands for itself.
    return value
  }
}

async function makePage(address: string, options: OpenOptions) {
  const [wanted = '', queryText = ''] = address.replace(/^\//, '').split(/\?(.*)/s)
  const path = guard(wanted)
  const route = routes.find((route) => route.path === path)
  const load = loaders[path]
  if (!route || !load) throw new Error('该页面暂未开放')

  const query = readQuery(queryText)
  for (const [name, value] of Object.entries(options.query ?? {})) query[name] = String(value)

  opening.value = address
  const loaded = await load().catch(() => undefined)
  // Since then the user has left the page below, or has tapped something else.
  const overtaken = opening.value !== address
  if (!loaded) {
    if (!overtaken) opening.value = ''
    await tellMissing('页面加载失败，请检查网络后重试')
    throw new Error('')
  }

  const page = reactive<Page>({
    id: ++lastId,
    route: markRaw(route),
    query,
    title: route.title ?? '',
    animation: options.animation ?? route.animation ?? 'slide-in-right',
    component: markRaw(loaded.default),
    instance: null,
    backKey: [],
    cover: [],
    pullDown: [],
    scroll: [],
    titleButton: [],
    titleSearch: [],
  })
  return { page, overtaken }
}

/** What is still on its way then has been overtaken. */
async function changeStack(animation: Animation, change: () => void) {
  opening.value = ''
  movement.value = animation
  dropWithPage()
  change()
  settle()
  await nextTick()
}

/** The page that its user has agreed to leave. */
let leaving: Page | undefined

async function mayLeave(page: Page) {
  if (page !== leaving) for (const hook of page.cover) if (!(await hook())) return false
  return true
}

/**
 * Takes a step that leads to another page and can't be undone, such as a payment. What the page in front asks before it
 * is covered, it asks before the step, and not again.
 */
export async function leaveBy(step: () => Promise<unknown>) {
  const top = topPage()
  if (top && !(await mayLeave(top))) return
  leaving = top
  try {
    await step()
  } finally {
    leaving = undefined
  }
}

/** Rejects without a message when the user stays, or when the page was overtaken: there is nothing to tell them. */
async function makeWantedPage(address: string, options: OpenOptions) {
  const top = topPage()
  if (top?.cover.length && !(await mayLeave(top))) throw new Error('')
  const { page, overtaken } = await makePage(address, options)
  if (overtaken) throw new Error('')
  shieldFinger()
  return page
}

/** Opens a page on top of the stack. Rejects with a message for the user when it can't. */
export async function openPage(address: string, options: OpenOptions = {}) {
  // The second tap of a double tap.
  if (opening.value === address) return
  const page = await makeWantedPage(address, options)
  await changeStack(page.animation, () => pages.push(page))
}

/** Puts a page in the place of the top one. */
export async function replacePage(address: string, options: OpenOptions = {}) {
  const page = await makeWantedPage(address, options)
  await changeStack('none', () => pages.splice(-1, 1, page))
}

/** Closes all pages and opens one. */
export async function relaunch(address: string, options: OpenOptions = {}) {
  const { page } = await makePage(address, options)
  await changeStack('none', () => pages.splice(0, pages.length, page))
}

/** Closes the top page, unless it is the last one. */
export function goBack() {
  const top = topPage()
  if (!top || pages.length === 1) return
  void changeStack(top.animation, () => pages.pop())
}

/** Closes one page, wherever it lies in the stack. */
export function closePage({ id }: Page) {
  if (topPage()?.id === id) return goBack()
  const place = pages.findIndex((page) => page.id === id)
  // Nothing moves for the user, who sees another page.
  if (place >= 0) pages.splice(place, 1)
}

/** Closes all pages but the one that the user sees. */
export const closeCoveredPages = () => void pages.splice(0, pages.length - 1)

/** What the page below the top one exposes with `defineExpose`. */
export const pageBelow = () => pages.at(-2)?.instance ?? undefined

/** The phone's back key: the page may keep it for itself, the last page leaves the app. */
export function pressBackKey(leaveApp: () => void) {
  if (takeBackKey()) return
  if (opening.value) {
    // The user no longer wants the page that is on its way.
    opening.value = ''
    return
  }
  const page = topPage()
  if (page?.backKey.toReversed().some((stay) => stay())) return
  if (pages.length > 1) goBack()
  else leaveApp()
}

export const pageKey: InjectionKey<Page> = Symbol('page')

/** The page that the calling component belongs to. */
export function usePage() {
  const page = inject(pageKey)
  if (!page) throw new Error('Only a page has page hooks')
  return page
}

/** The query that the page was opened with, decoded. */
export const pageQuery = <Name extends string>() => usePage().query as Partial<Record<Name, string>>

/** Sets the text of the page's title bar. */
export function usePageTitle() {
  const page = usePage()
  return (title: string) => {
    page.title = title
  }
}

/** True while the user can see the page: no other page covers it, and the app is open. */
export function usePageShown() {
  const page = usePage()
  return computed(() => topPage()?.id === page.id && inFront.value)
}

/**
 * True while the user may soon come back to the page. What is left out meanwhile (`v-if="drawn"`) must hold nothing of
 * its own, so that it is the same when it is drawn anew: no popups, no fields, no lists.
 */
export function usePageDrawn() {
  const page = inject(pageKey, undefined)
  return computed(() => !page || !isFar(page))
}

/** Runs when the page has loaded, and each time it comes back into view. */
export function onPageShow(hook: () => void) {
  const shown = usePageShown()
  onMounted(() => watch(shown, (now) => now && hook(), { immediate: true }))
}

/** Runs when another page covers this one or the app goes to the background, not when the page closes. */
export function onPageHide(hook: () => void) {
  const page = usePage()
  const shown = usePageShown()
  watch(shown, (now) => {
    if (!now && pages.some(({ id }) => id === page.id)) hook()
  })
}

type Hooks = 'backKey' | 'cover' | 'pullDown' | 'scroll' | 'titleButton' | 'titleSearch'

function hookOf<Name extends Hooks>(name: Name) {
  return (hook: Page[Name][number]) => {
    const hooks = usePage()[name] as unknown[]
    hooks.push(hook)
    onUnmounted(() => hooks.splice(hooks.indexOf(hook), 1))
  }
}

/** The hook answers true to keep the page open. The latest one is asked first. */
export const onBackKey = hookOf('backKey')
/** Runs before another page covers this one or takes its place. The hook answers false to keep it in view. */
export const onBeforeCover = hookOf('cover')
/** Only on routes with `pullDown`. The refresh sign stays until the hook's promise ends. */
export const onPullDown = hookOf('pullDown')
export const onPageScroll = hookOf('scroll')
export const onTitleButton = hookOf('titleButton')
/** A tap on the title bar's search field. */
export const onTitleSearch = hookOf('titleSearch')
