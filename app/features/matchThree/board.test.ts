import { expect, it } from 'vitest'
import { type Board, clearMarked, findRun, tapStar } from './board'

/** Reads the upper left corner of a board. Where nothing stands, no two neighbours are alike. */
function draw(...rows: string[]): Board {
  return Array.from({ length: 7 }, (_, y) =>
    Array.from({ length: 7 }, (_, x) => {
      const kind = Number(rows[y]?.[x]?.trim())
      return { id: -(y * 7 + x + 1), x, y, star_num: kind || ((x + 2 * y) % 3) + 4 }
    }),
  )
}

type Place = [x: number, y: number]

it.each<[string, string[], Place, Place | undefined, number, number]>([
  ['a run of three', ['111'], [1, 0], undefined, 3, 3],
  ['a run, tapped at its end', [' 1', ' 1', ' 1'], [1, 2], undefined, 3, 3],
  ['no run of two', ['11'], [0, 0], undefined, 0, 0],
  ['no run around a corner', ['11', '1'], [0, 0], undefined, 0, 0],
  ['what is joined to a run, for more points', ['  1', '111'], [0, 1], undefined, 5, 4],
  ['a large corner', ['  1', '  1', '111'], [0, 2], undefined, 7, 5],
  ['a run that another star of its kind was selected before', ['111   1'], [0, 0], [6, 0], 3, 3],
  ['a run by trading places', ['11 1'], [2, 0], [3, 0], 3, 3],
  ['both runs that trading makes', ['112122'], [3, 0], [2, 0], 6, 6],
  ['nothing across a corner', ['11', '   1'], [2, 0], [3, 1], 0, 0],
  ['nothing by trading in vain', ['12'], [0, 0], [1, 0], 0, 0],
])('clears %s', (_, rows, tapped, selected, points, cleared) => {
  const board = draw(...rows)
  const [x, y] = tapped
  const before = selected && board[selected[1]]![selected[0]]
  const { board: next, marked, ...move } = tapStar(board, board[y]![x]!, before)
  expect({ ...move, cleared: marked.size }).toEqual({ points, cleared })
  // A trade in vain is taken back.
  if (!points) expect(next).toBe(board)
})

it('finds the topmost run first, and no run where there is none', () => {
  expect(findRun(draw())).toBeUndefined()
  const run = findRun(draw('', '   222', '111'))
  expect([...run!.marked].map(({ star_num }) => star_num)).toEqual([2, 2, 2])
})

it('lets stars fall in their order, and new ones after them', () => {
  const board = draw(' 3', ' 2', ' 1', ' 1', ' 1')
  const next = clearMarked(board, findRun(board)!.marked)
  const column = next.map((row) => row[1]!)
  expect(column.slice(3).map(({ id }) => id)).toEqual([0, 1, 5, 6].map((y) => board[y]![1]!.id))
  const known = new Set(board.flat().map(({ id }) => id))
  expect(column.slice(0, 3).some(({ id }) => known.has(id))).toBe(false)
  for (const [y, row] of next.entries())
    for (const [x, star] of row.entries()) expect(star).toMatchObject({ x, y })
})
