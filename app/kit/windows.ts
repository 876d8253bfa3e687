import { markRaw, shallowRef, watch, type Component } from 'vue'
import { settle, topPage } from './pages'
import { tellMissing } from './update'

/**
 * The open window of the phone itself, such as its map or its scanner. It lies over all pages, and closes when another
 * one comes into view: nobody would see that page.
 */
export const phoneWindow = shallowRef<{
  component: Component
  props?: object
  close: (result?: unknown) => void
}>()

/**
 * Opens a window of the phone and resolves with what it closes with: nothing when the user leaves it, or when it can't
 * be fetched. Then they read `failure`, or that the app is outdated.
 */
export async function openWindow<Result>(
  load: () => Promise<{ default: Component }>,
  props?: object,
  failure = '打开失败，请检查网络后重试',
) {
  const loaded = await load().catch(() => tellMissing(failure))
  if (!loaded) return
  // The second tap of a double tap.
  phoneWindow.value?.close()
  const keys = topPage()?.backKey ?? []
  return new Promise<Result | undefined>((resolve) => {
    const stop = watch(topPage, () => close())
    function close(result?: unknown) {
      stop()
      phoneWindow.value = undefined
      settle()
      keys.splice(keys.indexOf(back), 1)
      resolve(result as Result | undefined)
    }
    function back() {
      close()
      return true
    }
    keys.push(back)
    phoneWindow.value = { component: markRaw(loaded.default), props, close }
    settle()
  })
}
