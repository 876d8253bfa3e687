import { definePages, pageKey, relaunch, topPage } from '@/kit/pages'
import { expect, it, onTestFinished, vi } from 'vitest'
import { createApp } from 'vue'
import { onMatterNews, tellMatterNews } from './news'

it('loads nothing for a page that has gone meanwhile', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const component = () => Promise.resolve({ default: {} })
  definePages([{ path: 'list' }, { path: 'login' }], { list: component, login: component })
  await relaunch('list')
  const load = vi.fn()
  const list = createApp({
    setup() {
      onMatterNews(load)
      return () => null
    },
  })
  list.provide(pageKey, topPage()!).mount(document.createElement('div'))

  for (const _ of [1, 2]) tellMatterNews()
  await relaunch('login')
  list.unmount()
  vi.advanceTimersByTime(1000)
  expect(load).toHaveBeenCalledOnce()
})
