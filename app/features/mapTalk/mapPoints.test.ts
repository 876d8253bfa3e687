/*
 * Pins down what the map of people shows: which points survive when many share a grid cell, how
 * long a message stays open, when it folds or moves aside, and who comes first. Points made by
 * `pointsOfPerson` feed the tests of layout and order, so these depend on its results too. Times
 * are in seconds and passed in, which makes the limits exact.
 */
import type { PersonAround } from '#contract/mapTalk'
import { expect, it } from 'vitest'
import { getFortMatMarkerList, layOutMessages, type MapPoint, othersFirst, pointsOfPerson } from './mapPoints'

/** Thirteen degrees wide and nineteen high, so that each cell is one degree at zoom 13. */
const northeast = { longitude: 113, latitude: 49 }
const southwest = { longitude: 100, latitude: 30 }

// Points are written as "longitude,latitude". The expected ones stand in the order in which they
// must be returned, since the comparison heeds order.
it.each([
  ['of two in a cell the first', 13, '105.2,35.8 105.8,35.2', '105.2,35.8'],
  ['nobody on the edge, nor beyond', 13, '100,35 113,35 105,30 105,49 99,35 NaN,35', ''],
  [
    'whoever stands on a line in the western and the northern cell',
    13,
    '105,35 104.5,35.5 105.5,35.5',
    '105.5,35.5 105,35',
  ],
  [
    'from south to north, and from east to west',
    13,
    '101.5,40.5 101.5,31.5 111.5,31.5',
    '111.5,31.5 101.5,31.5 101.5,40.5',
  ],
  ['half a cell at the western and the northern end', 13.5, '100.2,48.8 100.6,48.8', '100.6,48.8 100.2,48.8'],
])('shows %s', (_, scale, points, shown) => {
  // Without the filter an empty text would be read as one point at longitude 0 instead of no
  // points.
  const read = (text: string) =>
    text
      .split(' ')
      .filter(Boolean)
      .map((point) => point.split(',').map(Number))
      .map(([longitude, latitude]) => ({ longitude: longitude!, latitude: latitude! }))
  expect(getFortMatMarkerList(northeast, southwest, scale, read(points))).toEqual(read(shown))
})

const place = { longitude: 120, latitude: 30 }
const message = { ...place, createtime: 1000, cate_id: 5, cate_name: '运动', title: '一起爬山' }
const person: PersonAround = {
  waste_id: 7,
  gender: 1,
  nickname: '小美',
  avatar: 'https://oss/face.jpg',
  message,
  now_longitude: 120,
  now_latitude: 30,
}

it('keeps a message open for half an hour', () => {
  const look = (person: PersonAround, now: number) => {
    // The person stands where the message was published, so there is exactly one point.
    const [{ iconPath, customCallout }] = pointsOfPerson(person, now) as [MapPoint]
    return [iconPath!.split('/').at(-1), customCallout?.display]
  }
  // The message is from 1000, and 1000 + 1800 = 2800 is the last second in which it is open. One
  // second later the face is shown and the message waits for a tap.
  expect(look(person, 2800)).toEqual(['1-1.png', 'ALWAYS'])
  expect(look(person, 2801)).toEqual(['face.jpg', 'BYCLICK'])
  expect(look({ ...person, message: '' }, 2801)).toEqual(['1-1.png', undefined])
})

it('folds a message that lies over a newer one, until the map is nearer', () => {
  const [older] = pointsOfPerson(person, 1000) as [MapPoint]
  // The two places are 0.001 degrees apart: about 6 px at zoom 13, but 32 times as much, some 186
  // px, at zoom 18, where both messages fit.
  const newer = { ...older, id: 8, longitude: 120.001, message: { ...message, createtime: 1001 } }
  const folded = (scale: number) =>
    layOutMessages([older, newer], { longitude: 121, latitude: 31 }, scale).flatMap((point) =>
      point.folded ? point.id : [],
    )
  expect(folded(13)).toEqual(['message 7'])
  expect(folded(18)).toEqual([])
})

it('moves a message away from the buttons, as far as it still touches its author', () => {
  const [point] = pointsOfPerson(person, 1000) as [MapPoint]
  // The corner's longitude is the eastern edge of the map, so bringing it closer to 120 pushes the
  // message towards the edge.
  const asideAt = (longitude: number) => layOutMessages([point], { longitude, latitude: 31 }, 13)[0]?.aside
  expect(asideAt(120.1)).toBe(0)
  // 87 px from the edge.
  expect(asideAt(120.015)).toBe(27)
  // Right at the edge the shift ends at 34, although the message would need more room than at 87
  // px.
  expect(asideAt(120)).toBe(34)
})

it('leaves a message where it was published, and shows its author again where they have gone', () => {
  const placesOf = (now_longitude: number) =>
    pointsOfPerson({ ...person, now_longitude }, 1000).map(({ longitude, message }) => [longitude, !!message])
  // A small step away still counts as the same place and gives one point; a whole degree gives a
  // second one, without the message.
  expect(placesOf(120.001)).toEqual([[120, true]])
  expect(placesOf(121)).toEqual([
    [120, true],
    [121, false],
  ])
})

it('shows others before the user, and before all of them who has just said something', () => {
  // At 2000 this message is 2000 seconds old, past the half hour, while the others' messages are
  // 1000 seconds old and still open.
  const old = { ...message, createtime: 0 }
  const people = [
    { waste_id: 1, message },
    { waste_id: 2, message: '' as const },
    { waste_id: 3, message: old },
    { waste_id: 4, message },
  ].flatMap((row) => pointsOfPerson({ ...person, ...row }, 2000))
  // User 1 has an open message, so they come after 4, who has one too, but before 2 and 3, who
  // have none open.
  expect(othersFirst(people, 1).map(({ waste_id }) => waste_id)).toEqual([4, 1, 2, 3])
  // User 2 has said nothing and comes last, even after 3 with the old message.
  expect(othersFirst(people, 2).map(({ waste_id }) => waste_id)).toEqual([1, 4, 3, 2])
})
