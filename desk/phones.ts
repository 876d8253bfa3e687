import type { UserInfo } from '#contract/user'
import { useDevice } from '@/kit/device'
import type { DeskCommand } from '@/kit/runtime'
import { StorageSerializers, useLocalStorage } from '@vueuse/core'
import { computed, nextTick, reactive } from 'vue'

/** Which phones lie on the desk. One that is taken away keeps all it has stored. */
const names = useLocalStorage('wenlo-desk/phones', ['A', 'B'])

function makePhone(name: string) {
  const channel = new BroadcastChannel(`wenlo/${name}`)
  return reactive({
    name,
    device: useDevice(name),
    /** Whoever is signed in on it. */
    user: useLocalStorage<UserInfo | null>(`wenlo/${name}/app/userInfo`, null, {
      serializer: StorageSerializers.object,
      writeDefaults: false,
    }),
    /** Leaves something in the app's storage, where a page looks for it. */
    store: (key: string, json: string | number) =>
      localStorage.setItem(`wenlo/${name}/app/${key}`, `${json}`),
    send: (command: DeskCommand) => channel.postMessage(command),
  })
}

export type Phone = ReturnType<typeof makePhone>

const known = new Map<string, Phone>()

function phoneOf(name: string) {
  const phone = known.get(name) ?? makePhone(name)
  known.set(name, phone)
  return phone
}

export const phones = computed(() => names.value.map(phoneOf))

const freeName = computed(() => [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'].find((name) => !names.value.includes(name)))

export async function addPhone() {
  if (freeName.value) names.value.push(freeName.value)
  await nextTick()
  // It may lie behind the operator's column.
  window.scrollTo({ left: document.body.scrollWidth, behavior: 'smooth' })
}

export function removePhone(phone: Phone) {
  names.value = names.value.filter((name) => name !== phone.name)
}
