import { reactive, watch } from 'vue'
import { phoneName } from './phone'

/** What surrounds the app on a phone. The desk changes it; the phone sees the change at once. */
export interface Device {
  system: 'android' | 'ios'
  version: string
  brand: string
  model: string
  device_id: string
  /** The installed app version. */
  app_version: string
  /** The number of the SIM; empty without one. */
  sim: string
  mobile_data: boolean
  network: boolean
  notifications: boolean
  /** The name of the signed-in WeChat account; empty when WeChat is not installed. */
  wechat: string
  /** Granted system permissions, by Android's names. */
  permissions: string[]
  /** The number on the app's icon. */
  badge: number
  /** False while the phone shows its home screen. */
  app_open: boolean
}

export const manifestVersion = '1.4.7'

export function newDevice(name: string): Device {
  return {
    system: 'android',
    version: '13',
    brand: 'Xiaomi',
    model: '2211133C',
    device_id: `${name}-${Math.random().toString(36).slice(2, 12)}`,
    app_version: manifestVersion,
    sim: '',
    mobile_data: true,
    network: true,
    notifications: true,
    wechat: `微信用户${name}`,
    permissions: [],
    badge: 0,
    app_open: true,
  }
}

/**
 * The device of a phone, kept in this browser. Every window that uses it sees every change:
 * the phone itself, and the desk beside it.
 */
export function useDevice(name: string): Device {
  const key = `wenlo/${name}/device`
  const read = (): Partial<Device> => JSON.parse(localStorage.getItem(key) ?? '{}') as Partial<Device>
  const device = reactive({ ...newDevice(name), ...read() })
  const text = () => JSON.stringify(device)
  localStorage.setItem(key, text())

  window.addEventListener('storage', (event) => {
    if (event.key === key && event.newValue && event.newValue !== text()) Object.assign(device, read())
  })
  watch(
    text,
    (changed) => {
      if (localStorage.getItem(key) !== changed) localStorage.setItem(key, changed)
    },
    { flush: 'sync' },
  )
  return device
}

export const device = useDevice(phoneName)

export const onAndroid = () => device.system === 'android'

export function systemInfo() {
  return {
    platform: device.system,
    system: `${onAndroid() ? 'Android' : 'iOS'} ${device.version}`,
    brand: device.brand,
    model: device.model,
    rom_name: onAndroid() ? 'MIUI' : 'iOS',
    device_id: device.device_id,
    oaid: onAndroid() ? `oaid-${device.device_id}` : undefined,
    width: window.innerWidth,
    height: window.innerHeight,
  }
}
