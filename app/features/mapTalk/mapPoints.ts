import { BLUR, type PersonAround } from '#contract/mapTalk'
import { mediaUrl, serverUrl } from '@/common/mediaUrl'
import type { MapMarker } from '@/kit/map/markers'
import { earthWidth, type Position, toPlane } from '@/kit/map/projection'

/** Somebody on the map, or a place that the user has marked there. */
export interface MapPoint extends MapMarker, Partial<Pick<PersonAround, 'gender' | 'avatar' | 'message'>> {
  /** Its own, while a user may have several points. */
  id: number | string
  waste_id: number
  /** Only the face shows, since another message is in the way. */
  folded?: true
  /** How many px the message lies to the left of its place, since the page's buttons are in the way. */
  aside?: number
}

/** In seconds. An older message waits behind its author's face until somebody taps that. */
const FRESH = 1800

/**
 * How somebody stands on the map at a time in Unix seconds: where their message was published, and a second time where
 * they have gone since.
 */
export function pointsOfPerson(person: PersonAround, now: number): MapPoint[] {
  const { waste_id, gender, nickname, avatar, now_longitude, now_latitude, message } = person
  const face = {
    id: waste_id,
    waste_id,
    gender,
    avatar,
    message: '',
    title: nickname,
    longitude: now_longitude,
    latitude: now_latitude,
    iconPath: serverUrl('assets/play/1-1.png'),
    width: 30,
    height: 30,
    alpha: 0.8,
  } as const
  if (!message) return [face]

  const { longitude, latitude, createtime } = message
  const old = now - createtime > FRESH
  const said: MapPoint = {
    ...face,
    id: `message ${waste_id}`,
    message,
    longitude,
    latitude,
    ...(old && { iconPath: mediaUrl(avatar), round: true }),
    customCallout: { anchorX: 0, anchorY: 30, display: old ? 'BYCLICK' : 'ALWAYS' },
  }
  const isThere = Math.abs(longitude - now_longitude) < BLUR && Math.abs(latitude - now_latitude) < BLUR
  return isThere ? [said] : [said, face]
}

const isOpen = ({ customCallout }: MapPoint) => customCallout?.display === 'ALWAYS'

/** Puts first what is worth seeing: fresh messages before faces, and others before a user, who knows the own ones. */
export function othersFirst(points: MapPoint[], own: number) {
  const rank = (point: MapPoint) => (isOpen(point) ? 0 : 2) + (point.waste_id === own ? 1 : 0)
  return points.toSorted((one, other) => rank(one) - rank(other))
}

/**
 * Thins the points out: of those in one cell of a grid over the region, only the first shows. The cells begin in the
 * south-east, and there are more of them the nearer the map looks.
 */
export function getFortMatMarkerList<Point extends Position>(
  { latitude: north, longitude: east }: Position,
  { latitude: south, longitude: west }: Position,
  scale: number,
  points: Point[],
) {
  const [columns, rows] = [scale, scale + Math.floor(scale / 2)]
  const [width, height] = [(east - west) / columns, (north - south) / rows]
  const cells = new Map<number, Point>()
  for (const point of points) {
    const { longitude, latitude } = point
    if (!(south < latitude && latitude < north && west < longitude && longitude < east)) continue
    const column = Math.floor((east - longitude) / width)
    const row = Math.floor((latitude - south) / height)
    const cell = row * Math.ceil(columns) + column
    if (!cells.has(cell)) cells.set(cell, point)
  }
  return [...cells].toSorted(([one], [other]) => one - other).map(([, point]) => point)
}

/** In px: what stands around a title of so many letters, how wide each is, and how high all of it. */
const PILL = { edge: 60, letter: 12, longest: 200, height: 28 }
/** In px: the buttons at the right edge of the map, and what a message always covers of its author's face. */
const [BUTTONS, HELD] = [60, 20]

/**
 * Moves messages away from the buttons, and folds those that would lie over a newer one. Nearer to them, there is room
 * again.
 */
export function layOutMessages(points: MapPoint[], northeast: Position, scale: number): MapPoint[] {
  const end = toPlane(northeast).x * earthWidth(scale) - BUTTONS
  const pills = points.flatMap((point) => {
    const { message } = point
    if (!message || !isOpen(point)) return []
    const plane = toPlane(point)
    const [x, y] = [plane.x * earthWidth(scale), plane.y * earthWidth(scale)]
    const width = Math.min(PILL.longest, PILL.edge + PILL.letter * message.title.length)
    const aside = Math.round(Math.max(0, Math.min(x + width / 2 - end, width / 2 - HELD)))
    return { point, x: x - aside, y, width, aside, at: message.createtime }
  })
  const open: typeof pills = []
  const changed = new Map<MapPoint, MapPoint>()
  for (const pill of pills.toSorted((one, other) => other.at - one.at)) {
    const isCrowded = open.some(
      ({ x, y, width }) =>
        Math.abs(x - pill.x) < (width + pill.width) / 2 && Math.abs(y - pill.y) < PILL.height,
    )
    changed.set(pill.point, { ...pill.point, ...(isCrowded ? { folded: true } : { aside: pill.aside }) })
    if (!isCrowded) open.push(pill)
  }
  return points.map((point) => changed.get(point) ?? point)
}
