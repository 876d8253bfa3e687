import type { Answer } from '#contract/call'
import type { NewestVersion } from '#contract/common'
import { useBusy } from '@/common/busy'
import { device, onAndroid } from '@/kit/device'
import { alertText, ask } from '@/kit/messages'
import { request } from '@/kit/request'
import { restartApp } from '@/kit/runtime'
import { writeStored } from '@/kit/storage'
import { download, install, isNewer } from '@/kit/update'
import { appServer } from '@/settings'
import { promiseTimeout } from '@vueuse/core'

declare module '@/kit/storage' {
  interface StoredRecords {
    /** The installed version of the app. */
    wenloversion: string
  }
}

/** Offers an update when there is a newer version. Without an answer the app stays as it is. */
export const { run: checkUpdate } = useBusy(async () => {
  const reply = await request(`${appServer}/api/common/check`).catch(() => undefined)
  const answer = reply?.data as Answer<NewestVersion> | undefined
  if (reply?.statusCode !== 200 || answer?.code !== 1) return

  // The page shows before a question covers it.
  await promiseTimeout(500)
  writeStored('wenloversion', device.app_version)
  const { version, wgtUrl, sha256 } = answer.data
  if (!onAndroid() || !isNewer(version, device.app_version)) return
  const question = { title: '提示', content: '检测到新版本，点击确定进行升级!', ofPage: false }
  if (!(await ask(question)) || !wgtUrl) return

  const file = await download(wgtUrl)
  if (!file) return
  try {
    await install(file, sha256)
  } catch (error) {
    return alertText((error as Error).message)
  }
  await alertText('升级完成，请点击确定对App进行重启！')
  writeStored('wenloversion', version)
  restartApp()
})
