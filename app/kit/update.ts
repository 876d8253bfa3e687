import { device } from './device'
import { ask, showToast } from './messages'
import { timeout } from './request'

/** Compares versions field by field: 1.4.10 is newer than 1.4.9 and older than 1.5. */
export function isNewer(version: string, than: string) {
  const others = than.split('.')
  for (const [place, field] of version.split('.').entries()) {
    const ahead = Number(field) - Number(others[place] ?? 0)
    if (ahead) return ahead > 0
  }
  return false
}

/** Whether the server has a newer build than the one that runs here, whose files may be gone. */
async function isOutdated() {
  const entry = document.querySelector('script[type=module]')?.getAttribute('src')
  const response = await fetch('/', { cache: 'no-store' }).catch(() => undefined)
  return Boolean(entry && response?.ok && !(await response.text()).includes(entry))
}

/** Tells why a part of the app can't be fetched: by `text`, or by the offer to go on with the newer build. */
export async function tellMissing(text: string) {
  if (!(await isOutdated())) return showToast(text)
  const content = 'Wenlo交友已更新，重新打开后即可继续使用。'
  const question = { title: '有新版本', content, confirm: '重新打开', cancel: '稍后', ofPage: false }
  if (await ask(question)) location.reload()
}

/** Fetches a package; nothing when it can't be had. */
export async function download(address: string) {
  if (!device.network) return
  const response = await fetch(address, { signal: AbortSignal.timeout(timeout) }).catch(() => undefined)
  if (response?.status !== 200) return
  const file = await response.arrayBuffer().catch(() => undefined)
  return file && new Uint8Array(file)
}

/** Installs an update of the app, which the next start runs. Rejects with a message for the user. */
export async function install(file: Uint8Array, digest: string) {
  const [{ sha256 }, { bytesToHex }] = await Promise.all([
    import('@noble/hashes/sha2.js'),
    import('@noble/hashes/utils.js'),
  ])
  if (bytesToHex(sha256(file)) !== digest) throw new Error('安装包校验未通过，没有安装')
  const { version } = JSON.parse(new TextDecoder().decode(file)) as { version: string }
  if (!isNewer(version, device.app_version)) throw new Error('安装包的版本不高于当前版本')
  device.app_version = version
}
