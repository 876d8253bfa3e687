import { device, type linkedApps } from './device'
import { askOutside } from './messages'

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
  await askOutside({
    app,
    title: text,
    text: decodeURIComponent(link),
    choices: [{ text: '返回Wenlo交友', value: true }],
  })
  return true
}
