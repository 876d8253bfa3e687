import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ageOf, filters } from './partnerFilters'

beforeEach(() => vi.useFakeTimers({ now: new Date(2026, 2, 5) }))
afterEach(() => vi.useRealTimers())

it.each([
  ['18~22', { end_year: '2008-03-05', start_year: '2004-03-05' }],
  ['50+', { start_year: '1976-03-05' }],
  ['155以下', { end_height: 0, start_height: 155 }],
  ['166~170', { end_height: 166, start_height: 170 }],
  ['200+', { start_height: 200 }],
  ['保密', { gender: 0 }],
  ['10万+', { delisting_income: 8 }],
])('asks for %s', (choice, wanted) => {
  const { choices, wants } = filters.find(({ choices }) => choices.includes(choice))!
  expect(wants(choices.indexOf(choice))).toEqual(wanted)
})

it.each([
  ['1996-03-05', 30],
  ['1996-03-06', 29],
  ['1996-04-01', 29],
  ['', ''],
])('tells the age of somebody born on "%s"', (birthday, age) => expect(ageOf(birthday)).toBe(age))
