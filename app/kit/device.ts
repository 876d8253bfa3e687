import { version as manifestVersion } from '../../package.json'
import { reactive, watch } from 'vue'
import { phoneName } from './phone'

/** A message of an app that the phone shows until it is tapped. */
export interface Notice {
  id: number
  title: string
  content: string
  /** Handed back to the app when the notice is tapped. */
  payload: string
  /** Unix seconds. */
  at: number
  /** The user has tapped it, and the app has not taken it yet. */
  tapped?: true
}

/** What surrounds the app on a phone. The desk changes it; the phone sees the change at once. */
export interface Device {
  system: 'android' | 'ios'
  version: string
  brand: string
  model: string
  device_id: string
  /** The installed app version. */
  app_version: string
  /** The phone number of the SIM; empty without one. */
  mobile: string
  mobile_data: boolean
  network: boolean
  notifications: boolean
  /** The name of the signed-in WeChat account; empty when WeChat is not installed. */
  wechat: string
  /** The same for Alipay. */
  alipay: string
  /** Other installed apps that take links. */
  apps: string[]
  /** Granted system permissions, by Android's names. */
  permissions: string[]
  /** The number on the app's icon. */
  badge: number
  /** The newest first. */
  notices: Notice[]
  /** False while the phone shows its home screen. */
  app_open: boolean
}

/** The makes of phone that the desk offers. */
export const makes = {
  android: { system: 'android', version: '13', brand: 'Xiaomi', model: '2211133C' },
  ios: { system: 'ios', version: '17.5', brand: 'Apple', model: 'iPhone15,2' },
} as const

const shopApps = ['拼多多', '淘宝', '京东'] as const
export type ShopApp = (typeof shopApps)[number]

/** The apps that others can be opened in by a link; the desk takes them off a phone. */
export const linkedApps = ['腾讯地图', '百度地图', '高德地图', ...shopApps] as const

/** Each name has a number of its own. */
function mobileOf(name: string) {
  const number = [...name].reduce((sum, letter) => (sum * 131 + letter.charCodeAt(0)) % 1e8, 0)
  return `139${String(number).padStart(8, '0')}`
}

function newDevice(name: string): Device {
  return {
    ...makes.android,
    device_id: `${name}-${Math.random().toString(36).slice(2, 12)}`,
    app_version: manifestVersion,
    mobile: mobileOf(name),
    mobile_data: true,
    network: true,
    notifications: true,
    wechat: `微信用户${name}`,
    alipay: `支付宝用户${name}`,
    apps: [...linkedApps],
    permissions: [],
    badge: 0,
    notices: [],
    app_open: true,
  }
}

/**
 * The device of a phone, kept in this browser. Every window that uses it sees every change:
 * the phone itself, and the desk beside it.
 */
export function useDevice(name: string): Device {
  const key = `wenlo/${name}/device`
  const read = () => JSON.parse(localStorage.getItem(key) ?? '{}') as Partial<Device> & { sim?: string }
  // Earlier phones have their number there, and came without one.
  const { sim, ...kept } = read()
  const device = reactive({ ...newDevice(name), ...(sim && { mobile: sim }), ...kept })
  const write = (changed: Partial<Device>) =>
    localStorage.setItem(key, JSON.stringify({ ...device, ...read(), ...changed }))
  write({})

  window.addEventListener('storage', (event) => {
    if (event.key === key) Object.assign(device, read())
  })
  // Field by field, so that two windows that change two fields at once both succeed.
  for (const field of Object.keys(device) as (keyof Device)[])
    watch(
      () => device[field],
      (value) => write({ [field]: value }),
      { deep: true, flush: 'sync' },
    )
  return device
}

export const device = useDevice(phoneName)

export const onAndroid = () => device.system === 'android'

export function systemInfo() {
  return {
    brand: device.brand,
    model: device.model,
    rom_name: onAndroid() ? 'MIUI' : 'iOS',
    device_id: device.device_id,
    oaid: onAndroid() ? `oaid-${device.device_id}` : undefined,
  }
}
