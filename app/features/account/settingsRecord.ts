import type { SettingsRecord } from '#contract/zuser'
import type { Answer } from '#contract/call'
import { $http } from '@/common/http'
import { showToast } from '@/kit/messages'
import { ref } from 'vue'

/** The own settings record, which begins as `first` until the server has answered. */
export function useSettingsRecord(first: Partial<SettingsRecord> = {}) {
  const setObj = ref(first)

  /** Resolves whether the record has come. */
  async function load() {
    const { code, data, msg } = await $http('zuser/getstting', 'get', { platform: 'myapp' })
    if (code === 1) setObj.value = data
    else showToast(msg)
    return code === 1
  }

  /** Turns a switch: `send` tells the server, `reload` fetches what holds then. */
  async function turn(
    member: keyof SettingsRecord,
    on: boolean,
    send: (value: number) => Promise<Answer<null>>,
    reload: () => Promise<unknown> = load,
  ) {
    const value = on ? 1 : 0
    setObj.value = { ...setObj.value, [member]: value }
    const { code, msg } = await send(value)
    showToast(msg)
    if (code === 1) await reload()
  }

  return { setObj, load, turn }
}
