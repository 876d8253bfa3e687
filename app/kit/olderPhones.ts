// What the app uses and phones before iOS 17.4 or Chrome 116 lack, each in the smallest form that serves it here.
// `npm run check` knows what is mentioned in this file and refuses whatever else such phones lack.

import { unzlibSync } from 'fflate'

function add<Target extends object>(
  target: Target,
  functions: Partial<Omit<Target, 'valueOf'>> & ThisType<Target>,
) {
  for (const [name, value] of Object.entries(functions))
    // Not enumerable, or loops over an array would come across them.
    if (!(name in target)) Object.defineProperty(target, name, { value, configurable: true, writable: true })
}

add<unknown[]>(Array.prototype, {
  at(place) {
    return this[place < 0 ? this.length + place : place]
  },
  findLast(fits: Parameters<unknown[]['findLast']>[0]) {
    return this[this.findLastIndex(fits)]
  },
  findLastIndex(fits) {
    let place = this.length - 1
    while (place >= 0 && !fits(this[place], place, this)) place--
    return place
  },
  toReversed() {
    return [...this].reverse()
  },
  toSorted(compare) {
    return [...this].sort(compare)
  },
  toSpliced(...change: [number, number, ...unknown[]]) {
    const copy = [...this]
    copy.splice(...change)
    return copy
  },
  with(place, value) {
    const copy = [...this]
    copy[place < 0 ? this.length + place : place] = value
    return copy
  },
})
add(String.prototype, {
  at(place) {
    return this[place < 0 ? this.length + place : place]
  },
})
add(Object, { hasOwn: (holder, name) => Object.prototype.hasOwnProperty.call(holder, name) })

// The app copies plain data only.
globalThis.structuredClone ??= (value) => JSON.parse(JSON.stringify(value))

AbortSignal.timeout ??= (time) => {
  const controller = new AbortController()
  setTimeout(() => controller.abort(new DOMException('The operation timed out.', 'TimeoutError')), time)
  return controller.signal
}
AbortSignal.any ??= (signals) => {
  const controller = new AbortController()
  for (const signal of signals) {
    const follow = () => controller.abort(signal.reason)
    if (signal.aborted) follow()
    else signal.addEventListener('abort', follow, { once: true })
  }
  return controller.signal
}

/** Unpacks a file once it is there as a whole. */
class Unpacked {
  constructor() {
    const parts: BlobPart[] = []
    return new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array>({
      transform: (part) => void parts.push(part),
      flush: async (unpacked) =>
        unpacked.enqueue(unzlibSync(new Uint8Array(await new Blob(parts).arrayBuffer()))),
    })
  }
}
globalThis.DecompressionStream ??= Unpacked as unknown as typeof DecompressionStream

// The desk, which speaks to phones through it, shows newer ones only.
globalThis.BroadcastChannel ??= class {} as unknown as typeof BroadcastChannel

for (const { prototype } of [CanvasRenderingContext2D, Path2D])
  prototype.roundRect ??= function (x, y, width, height, radius = 0) {
    const round = Math.min(Number(radius), width / 2, height / 2)
    this.moveTo(x + round, y)
    this.arcTo(x + width, y, x + width, y + height, round)
    this.arcTo(x + width, y + height, x, y + height, round)
    this.arcTo(x, y + height, x, y, round)
    this.arcTo(x, y, x + width, y, round)
    this.closePath()
  }

// What is inert can't be tapped, which is all that a phone without a keyboard would notice.
if (!('inert' in HTMLElement.prototype)) {
  Object.defineProperty(HTMLElement.prototype, 'inert', {
    get(this: HTMLElement) {
      return this.hasAttribute('inert')
    },
    set(this: HTMLElement, inert: boolean) {
      this.toggleAttribute('inert', inert)
    },
  })
  const style = document.createElement('style')
  style.textContent = '[inert], [inert] * { pointer-events: none !important }'
  document.head.append(style)
}
