import { expect, it } from 'vitest'
import { groupByInitial } from './initials'

it('groups names by the letter that they are read with, others last', () => {
  const names = ['阿舟在路上', '#', '林小溪', 'luna', '张三', '橘子', '老吴的茶馆', '😀', '2号']
  expect(groupByInitial(names, (name) => name)).toEqual([
    ['A', ['阿舟在路上']],
    ['J', ['橘子']],
    ['L', ['老吴的茶馆', '林小溪', 'luna']],
    ['Z', ['张三']],
    ['#', ['#', '😀', '2号']],
  ])
})
