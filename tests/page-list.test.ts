import { routes } from '@/routes'
import { expect, test, toasts } from './phones'

/** What pages say that have nothing to show. Lists also end so, below their pictures. */
const nothing = /^\s*$|未获取到相关数据|加载失败|不存在/

/** Whoever is signed in never sees the first two, and there is nothing on the third yet. */
const left = ['pages/login/login', 'pages/login/register', 'pages/service/detail']
const pages = routes.map(({ path }) => path).filter((path) => !left.includes(path))
const PARTS = 4

for (let part = 0; part < PARTS; part++)
  test(`the desk opens no page that has nothing to show, part ${part + 1}`, async ({
    context,
    openPhone,
    server,
  }) => {
    const phone = await openPhone('A', 'linxiaoxi')
    const asked = new Set<string>()
    phone.page().on('request', (request) => request.url().includes('/api/') && asked.add(request.url()))
    for (const end of ['requestfinished', 'requestfailed'] as const)
      phone.page().on(end as 'requestfinished', (request) => asked.delete(request.url()))

    const desk = await context.newPage()
    // The phone on the desk is the same one.
    await desk.route('**/?phone=*', (route) => route.abort())
    await desk.goto(`${server.address}/desk/`)
    const list = desk.getByRole('region', { name: 'Phone A' })
    for (const path of pages.filter((_, place) => place % PARTS === part)) {
      await list.getByTitle(path, { exact: true }).click()
      const page = phone.page().locator(`[data-page="${path}"]`).last()
      await expect(page, path).toBeVisible()
      await expect.poll(() => asked.size, path).toBe(0)
      const isEmpty = async () =>
        nothing.test(await page.innerText()) && (await page.locator('img, canvas, iframe, video').count()) < 2
      await expect.poll(isEmpty, path).toBe(false)
    }
    const told = await toasts(phone).allTextContents()
    expect(told.filter((text) => !/分享图绘制中|绘制完成/.test(text))).toEqual([])
  })
