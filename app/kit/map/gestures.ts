import { useEventListener } from '@vueuse/core'
import { onUnmounted, type Ref } from 'vue'
import { dragged, pointOf, withinBounds, type Camera, type Point, type Size } from './projection'

/** A finger that moves less has tapped. */
const TAP_REACH = 8
const DOUBLE_TAP_TIME = 300
/** How much of its speed a let-go map keeps in a millisecond. */
const GLIDE = 0.995

const apart = (a: Point, b: Point) => Math.hypot(a.x - b.x, a.y - b.y)
const between = (a: number, b: number, part: number) => a + (b - a) * part

/**
 * Moves a map by finger, wheel and double tap, and by itself. A tap that is no gesture goes to `tap`, with its
 * place in px.
 */
export function useMapGestures(
  view: Readonly<Ref<HTMLElement | null>>,
  size: Readonly<Ref<Size>>,
  camera: Ref<Camera>,
  tap: (point: Point) => void,
) {
  let frame = 0
  const stop = () => cancelAnimationFrame(frame)
  onUnmounted(stop)

  /** Calls `step` before each picture, with the milliseconds since the last one, until it answers false. */
  function animate(step: (passed: number) => boolean) {
    stop()
    let last = performance.now()
    const next = (now: number) => {
      const passed = now - last
      last = now
      if (step(passed)) frame = requestAnimationFrame(next)
    }
    frame = requestAnimationFrame(next)
  }

  function ease(duration: number, show: (part: number) => void) {
    let time = 0
    animate((passed) => {
      time = Math.min(duration, time + passed)
      show(1 - (1 - time / duration) ** 3)
      return time < duration
    })
  }

  /** Glides to a place near by, and jumps to a far one. */
  function moveTo(target: Partial<Camera>) {
    const from = camera.value
    const to = withinBounds({ ...from, ...target })
    const { width, height } = size.value
    const middle = { x: width / 2, y: height / 2 }
    const far =
      Math.abs(to.scale - from.scale) > 3 || apart(pointOf(from, size.value, to), middle) > 2 * height
    stop()
    if (far || !height) camera.value = to
    else
      ease(300, (part) => {
        camera.value = {
          longitude: between(from.longitude, to.longitude, part),
          latitude: between(from.latitude, to.latitude, part),
          scale: between(from.scale, to.scale, part),
        }
      })
  }

  function zoomAt(point: Point, steps: number) {
    const from = camera.value
    ease(250, (part) => (camera.value = dragged(from, size.value, point, point, from.scale + steps * part)))
  }

  const fingers = new Map<number, Point>()
  let start: Point = { x: 0, y: 0 }
  let moved = false
  let speed: Point = { x: 0, y: 0 }
  let lastMove = 0
  let lastTap: Point & { at: number } = { x: 0, y: 0, at: 0 }

  function pointIn(event: MouseEvent): Point {
    const { left, top } = view.value!.getBoundingClientRect()
    return { x: event.clientX - left, y: event.clientY - top }
  }

  useEventListener(view, 'pointerdown', (event) => {
    stop()
    if (!fingers.size) {
      start = pointIn(event)
      moved = false
      speed = { x: 0, y: 0 }
    }
    fingers.set(event.pointerId, pointIn(event))
  })

  useEventListener(view, 'pointermove', (event) => {
    const from = fingers.get(event.pointerId)
    if (!from) return
    const to = pointIn(event)
    if (!moved && fingers.size === 1 && apart(start, to) < TAP_REACH) return
    // From now on no marker under the finger takes this for a tap.
    if (!moved) view.value!.setPointerCapture(event.pointerId)
    moved = true

    const other = [...fingers].find(([id]) => id !== event.pointerId)?.[1]
    if (other) {
      const stretch = Math.log2(apart(to, other) / apart(from, other))
      const middle = (point: Point) => ({ x: (point.x + other.x) / 2, y: (point.y + other.y) / 2 })
      const scale = camera.value.scale + (Number.isFinite(stretch) ? stretch : 0)
      camera.value = dragged(camera.value, size.value, middle(from), middle(to), scale)
    } else {
      const passed = Math.max(1, event.timeStamp - lastMove)
      speed = {
        x: between(speed.x, (to.x - from.x) / passed, 0.6),
        y: between(speed.y, (to.y - from.y) / passed, 0.6),
      }
      camera.value = dragged(camera.value, size.value, from, to)
    }
    lastMove = event.timeStamp
    fingers.set(event.pointerId, to)
  })

  useEventListener(view, ['pointerup', 'pointercancel'], (event) => {
    const alone = fingers.delete(event.pointerId) && !fingers.size
    if (alone && moved && event.timeStamp - lastMove < 50) glide()
  })

  function glide() {
    animate((passed) => {
      const from = { x: 0, y: 0 }
      const to = { x: speed.x * passed, y: speed.y * passed }
      camera.value = dragged(camera.value, size.value, from, to)
      speed = { x: speed.x * GLIDE ** passed, y: speed.y * GLIDE ** passed }
      return apart(speed, from) > 0.02
    })
  }

  useEventListener(view, 'click', (event) => {
    if (moved) return
    const point = pointIn(event)
    const double = event.timeStamp - lastTap.at < DOUBLE_TAP_TIME && apart(point, lastTap) < 30
    lastTap = { ...point, at: double ? 0 : event.timeStamp }
    if (double) zoomAt(point, 1)
    else tap(point)
  })

  useEventListener(
    view,
    'wheel',
    (event) => {
      event.preventDefault()
      stop()
      // Two fingers on a trackpad report small steps, with the control key.
      const steps = -event.deltaY / (event.ctrlKey ? 100 : 300)
      const point = pointIn(event)
      camera.value = dragged(camera.value, size.value, point, point, camera.value.scale + steps)
    },
    { passive: false },
  )

  return { moveTo }
}
