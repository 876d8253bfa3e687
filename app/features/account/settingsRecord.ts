import type { SettingsRecord } from '#contract/accountSettings'
import type { Answer } from '#contract/call'
import { dataOrTell } from '@/common/failures'
import { $http } from '@/common/http'
import { onMatterNews } from '@/common/news'
import { showToast } from '@/kit/messages'
import { ref } from 'vue'

/** The own settings record, which begins as `first` until the server has answered. */
export function useSettingsRecord(first: Partial<SettingsRecord> = {}) {
  const setObj = ref(first)
  /** How often a switch was turned: an answer asked for before the last time would turn it back. */
  let turns = 0

  /** Resolves whether the record has come. */
  async function load() {
    const before = turns
    const settings = await dataOrTell($http('zuser/getstting', 'get', {}))
    if (settings && before === turns) setObj.value = settings
    return !!settings
  }
  onMatterNews(load)

  /** Turns a switch: `send` tells the server, `reload` fetches what holds then. */
  async function turn(
    member: keyof SettingsRecord,
    on: boolean,
    send: (value: number) => Promise<Answer<null>>,
    reload: () => Promise<unknown> = load,
  ) {
    const value = on ? 1 : 0
    turns++
    setObj.value = { ...setObj.value, [member]: value }
    const { code, msg } = await send(value)
    showToast(msg)
    if (code === 1) await reload()
  }

  return { setObj, load, turn }
}
