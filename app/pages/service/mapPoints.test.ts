import type { PersonAround } from '#contract/mapTalk'
import { expect, it } from 'vitest'
import { foldCrowded, getFortMatMarkerList, pointOfPerson } from './mapPoints'

/** Thirteen degrees wide and nineteen high, so that each cell is one degree at zoom 13. */
const northeast = { longitude: 113, latitude: 49 }
const southwest = { longitude: 100, latitude: 30 }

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
  const read = (text: string) =>
    text
      .split(' ')
      .filter(Boolean)
      .map((point) => point.split(',').map(Number))
      .map(([longitude, latitude]) => ({ longitude: longitude!, latitude: latitude! }))
  expect(getFortMatMarkerList(northeast, southwest, scale, read(points))).toEqual(read(shown))
})

const message = { createtime: 1000, cate_id: 5, cate_name: '运动', title: '一起爬山' }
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
    const { iconPath, customCallout } = pointOfPerson(person, now)
    return [iconPath!.split('/').at(-1), customCallout?.display]
  }
  expect(look(person, 2800)).toEqual(['1-1.png', 'ALWAYS'])
  expect(look(person, 2801)).toEqual(['face.jpg', 'BYCLICK'])
  expect(look({ ...person, message: '' }, 2801)).toEqual(['1-1.png', undefined])
})

it('folds a message that lies over a newer one, until the map is nearer', () => {
  const older = pointOfPerson(person, 1000)
  const newer = { ...older, id: 8, longitude: 120.001, message: { ...message, createtime: 1001 } }
  const folded = (scale: number) =>
    foldCrowded([older, newer], scale).flatMap((point) => (point.folded ? point.id : []))
  expect(folded(13)).toEqual([7])
  expect(folded(18)).toEqual([])
})
