import type { PhotoOwner } from '#contract/photos'
import type { UserInfo } from '#contract/user'
import { useSession } from '@/common/session'
import { afterEach, expect, test, vi } from 'vitest'
import { cardsOf, keepCards, keptCards, sampleCards } from './photoCards'

afterEach(() => void vi.useRealTimers())

test('tells what is known of somebody, and leaves out who has no photo left', () => {
  const mei = { atlas: '[{"image":"a.jpg"}]', city: '', university_name: '', birthday: '' }
  const card = ['星海对决', '荒岛求生'].map((title) => ({ category: { title } }))
  const people = [
    { ...mei, card },
    { ...mei, city: '杭州市', birthday: '2000-03-20', card: [] },
    { ...mei, atlas: '', card: [] },
  ] as unknown as PhotoOwner[]
  expect(cardsOf(people).map(({ tags }) => tags)).toEqual([
    ['星海对决', '荒岛求生'],
    ['杭州市', '双鱼座'],
  ])
})

test('keeps the cards until the end of the day, for who has seen them', () => {
  const signIn = (waste_id: number) => useSession().login({ waste_id } as UserInfo)
  vi.useFakeTimers({ now: new Date('2026-05-01T08:00') })
  signIn(1)
  keepCards(sampleCards())
  vi.setSystemTime(new Date('2026-05-01T23:59:59'))
  expect(keptCards()).toMatchObject({ expired: false, cards: { length: 10 } })
  vi.setSystemTime(new Date('2026-05-02T00:00'))
  expect(keptCards()?.expired).toBe(true)
  signIn(2)
  expect(keptCards()).toBeUndefined()
})
