import { pageBehind } from '#contract/shop/outside'
import { watch } from 'vue'
import { device, type linkedApps, type ShopApp } from './device'
import { askOutside, question } from './messages'
import OtherApp from './OtherApp.vue'
import { topPage } from './pages'
import { openWindow } from './windows'

/** Which app takes the links of a scheme. */
const apps: Record<string, (typeof linkedApps)[number]> = {
  qqmap: '腾讯地图',
  baidumap: '百度地图',
  androidamap: '高德地图',
  iosamap: '高德地图',
}

/**
 * Opens a link in the app that it belongs to, which shows `text`. Resolves false when no installed app takes it,
 * otherwise when the user comes back.
 */
export async function openLink(link: string, text: string) {
  const app = apps[link.split(':')[0]!]
  if (!app || !device.apps.includes(app)) return false
  const back = askOutside({
    app,
    title: text,
    text: decodeURIComponent(link),
    choices: [{ text: '返回Wenlo交友', value: true }],
  })
  // A tapped notice leads back into this app, too.
  const stop = watch(topPage, () => question.value?.answer(0))
  await back
  stop()
  return true
}

/**
 * Opens a link in the app of a shop, or in the browser, which every phone has. A web page stands in for the goods
 * there. Answers whether the app is installed and shows the link.
 */
export function openShop(app: ShopApp | '浏览器', link: string) {
  const src = pageBehind(link)
  if (!src || (app !== '浏览器' && !device.apps.includes(app))) return false
  void openWindow(() => Promise.resolve({ default: OtherApp }), { app, src })
  return true
}
