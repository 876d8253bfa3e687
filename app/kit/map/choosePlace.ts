import { markRaw, shallowRef, type Component } from 'vue'
import { topPage } from '../pages'
import type { Position } from './projection'

export interface PickedPlace extends Position {
  name: string
  /** In full, from the province on. */
  address: string
}

/** The open place picker. */
export const placePicker = shallowRef<{ component: Component; close: (picked?: PickedPlace) => void }>()

/**
 * Lets the user pick a place on the phone's own map window; resolves with nothing when the user leaves it.
 * Rejects when the window can't open.
 */
export async function choosePlace() {
  const { default: component } = await import('./PlacePicker.vue')
  const keys = topPage()?.backKey ?? []
  return new Promise<PickedPlace | undefined>((resolve) => {
    function close(picked?: PickedPlace) {
      placePicker.value = undefined
      keys.splice(keys.indexOf(back), 1)
      resolve(picked)
    }
    function back() {
      close()
      return true
    }
    keys.push(back)
    placePicker.value = { component: markRaw(component), close }
  })
}
