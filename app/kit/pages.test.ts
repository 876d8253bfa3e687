import { beforeEach, expect, test } from 'vitest'
import { definePages, goBack, openPage, pages, pressBackKey, relaunch } from './pages'

/** Lets pages arrive, which a slow network holds back. */
let arrive: Record<string, () => void> = {}
const names = ['home', 'list', 'detail', 'login']

definePages(
  names.map((path) => ({ path })),
  Object.fromEntries(
    names.map((name) => [
      name,
      () => new Promise((resolve) => (arrive[name] = () => resolve({ default: {} }))),
    ]),
  ),
)

const shown = () => pages.map(({ route }) => route.path)

async function show(opening: Promise<void>, name: string) {
  arrive[name]!()
  await opening
}

beforeEach(async () => {
  arrive = {}
  await show(relaunch('home'), 'home')
  await show(openPage('list'), 'list')
})

test.each<[string, () => unknown, string[]]>([
  ['the back key has called it off', () => pressBackKey(() => {}), ['home', 'list']],
  ['the user has gone back', () => goBack(), ['home']],
  ['another page was wanted since', () => show(openPage('login'), 'login'), ['home', 'list', 'login']],
  ['all pages have closed', () => show(relaunch('login'), 'login'), ['login']],
])('a late page stays away when %s', async (_, moveOn, stack) => {
  const late = openPage('detail')
  await moveOn()
  arrive.detail!()
  await expect(late).rejects.toThrow('')
  expect(shown()).toEqual(stack)
})
