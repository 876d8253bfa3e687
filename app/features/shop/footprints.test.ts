import { readStored, writeStored } from '@/kit/storage'
import { beforeEach, expect, it } from 'vitest'
import { addFootprint, keyOf, readFootprints, type Footprint } from './footprints'

beforeEach(() => localStorage.clear())

const footprint = (record: object) => ({ platform: 'pdd', checked: true, ...record }) as Footprint
const visit = (...records: object[]) => records.forEach((record) => addFootprint(footprint(record)))
const keys = () => readFootprints()!.map(keyOf)

it('keeps the goods of each service once, the newest first', () => {
  visit(
    { goods_sign: 'racket', goods_name: 'old' },
    { platform: 'tb', id: 7 },
    { platform: 'jtt', goods_id: 7 },
    { platform: 'jtt', skuId: 7 },
    // Numbers come as texts, too.
    { platform: 'tb', id: '7' },
    { goods_sign: 'racket', goods_name: 'new' },
  )
  expect(keys()).toEqual(['goods_sign racket', 'id 7', 'skuId 7', 'goods_id 7'])
  expect(readFootprints()![0]).toMatchObject({ goods_name: 'new', checked: true })
})

it('forgets all but the last twenty', () => {
  visit(...Array.from({ length: 21 }, (_, place) => ({ goods_sign: `${place}` })))
  expect(keys()).toHaveLength(20)
  expect(keys().at(-1)).toBe('goods_sign 1')
})

it('leaves alone what is no list', () => {
  writeStored('goodsRecords', {} as Footprint[])
  visit({ goods_sign: 'racket' })
  expect(readFootprints()).toBeUndefined()
  expect(readStored('goodsRecords')).toEqual({})
})
