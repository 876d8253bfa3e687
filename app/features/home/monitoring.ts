import { monitor } from '@/settings'

/** What the monitoring server hears of one event. */
interface Report {
  name: string
  ext1: string
  ext2: string
  ext3: string
}

function report(event: Report) {
  // Without a server nobody is told.
  if (monitor.address) navigator.sendBeacon(monitor.address, JSON.stringify({ id: monitor.id, ...event }))
}

const text = (detail: unknown) => (typeof detail === 'string' ? detail : (JSON.stringify(detail) ?? ''))

function $uploadToTAM(name: string, detail: unknown) {
  report({ name: name.split('#')[0]!, ext1: name, ext2: 'wenlo-voice', ext3: text(detail) })
}

const told = (name: string) => (detail: unknown) => $uploadToTAM(name, detail)
const failed = (name: string) => (detail: unknown, error: unknown) =>
  $uploadToTAM(`${name}#error: ${String(error)}`, detail)

/** Steps of voice rooms, for whoever looks into a phone's console. */
const reporters = {
  $uploadToTAM,
  $createTrtcCloudUpload: told('createTrtcCloud'),
  $enterRoomSuccessUpload: told('enterRoom-success'),
  $enterRoomFailedUpload: failed('enterRoom-failed'),
  $onErrorUpload: failed('onError-failed'),
  $startLocalPreviewUpload: told('startLocalPreview'),
  $startRemoteViewSuccessUpload: told('startRemoteView-success'),
  $startRemoteViewFailedUpload: failed('startRemoteView-failed'),
}

let speeds: PerformanceObserver | undefined

/** Offers the reporters to the whole app, and reports how long pages, calls and files take to load. */
export function installReporters() {
  Object.assign(globalThis, reporters)
  speeds ??= new PerformanceObserver((list) => {
    for (const { name, entryType, duration } of list.getEntries()) {
      // A report must not bring about the next one.
      if (name === monitor.address) continue
      // What a call asks for is nobody's business.
      const [address = ''] = name.split('?')
      report({ name: 'speed', ext1: address, ext2: entryType, ext3: String(Math.round(duration)) })
    }
  })
  for (const type of ['navigation', 'resource']) speeds.observe({ type, buffered: true })
}
