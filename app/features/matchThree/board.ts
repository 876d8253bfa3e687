// The rules of the board, apart from how it looks and from the clock. Nothing here changes a board: a move answers a
// new one.

const SIDE = 7
const KINDS = 6

export interface Star {
  id: number
  /** Column and row, from the upper left. */
  x: number
  y: number
  /** Its kind, from 1. */
  star_num: number
}

/** Rows from top to bottom. */
export type Board = Star[][]

/** What is about to be cleared, and what it scores. */
export interface Match {
  marked: Set<Star>
  points: number
}

let lastId = 0
const newStar = (x: number, y: number): Star => ({
  id: ++lastId,
  x,
  y,
  star_num: Math.floor(Math.random() * KINDS) + 1,
})

const places = Array.from({ length: SIDE }, (_, place) => place)

export const dealBoard = (): Board => places.map((y) => places.map((x) => newStar(x, y)))

const directions = [
  [-1, 0],
  [1, 0],
  [0, 1],
  [0, -1],
] as const

/** The stars of the same kind that lie in an unbroken line with this one, but for those marked already. */
function starsInLine(board: Board, { x, y, star_num }: Star, marked: Set<Star>) {
  return directions.flatMap(([right, down]) => {
    const line: Star[] = []
    for (let step = 1; ; step++) {
      const star = board[y + down * step]?.[x + right * step]
      if (star?.star_num !== star_num) return line
      if (!marked.has(star)) line.push(star)
    }
  })
}

/**
 * Marks all of its kind that are joined to a star, if it lies in a run of three. A star scores a point for each step
 * from the first one, so that large groups are worth more than their size.
 */
function mark(board: Board, root: Star, { marked, points }: Match): Match {
  const inLine = starsInLine(board, root, marked)
  const isRun = inLine.length > 2 || (inLine.length === 2 && (sameRow(inLine) || sameColumn(inLine)))
  if (!isRun) return { marked, points }

  const found = new Set(marked).add(root)
  let scored = points + 1
  function spread(line: Star[]): number {
    for (const star of line) found.add(star)
    let size = line.length
    for (const star of line) size += spread(starsInLine(board, star, found))
    scored += size
    return size
  }
  spread(inLine)
  return { marked: found, points: scored }
}

const sameRow = ([one, other]: Star[]) => one!.y === other!.y
const sameColumn = ([one, other]: Star[]) => one!.x === other!.x

const nothing: Match = { marked: new Set(), points: 0 }

const areNeighbours = (one: Star, other: Star) => Math.abs(one.x - other.x) + Math.abs(one.y - other.y) === 1

/** The board with two stars in each other's place. */
function trade(board: Board, one: Star, other: Star) {
  const traded = board.map((row) => [...row])
  traded[one.y]![one.x] = { ...other, x: one.x, y: one.y }
  traded[other.y]![other.x] = { ...one, x: other.x, y: other.y }
  return traded
}

/** What a tap does while another star, or none, is selected. Without points the tapped one is selected then. */
export function tapStar(board: Board, tapped: Star, selected?: Star): Match & { board: Board } {
  if (!selected || selected.star_num === tapped.star_num) return { board, ...mark(board, tapped, nothing) }
  if (!areNeighbours(tapped, selected)) return { board, ...nothing }
  const traded = trade(board, tapped, selected)
  const here = mark(traded, traded[tapped.y]![tapped.x]!, nothing)
  const both = mark(traded, traded[selected.y]![selected.x]!, here)
  return { board: both.points ? traded : board, ...both }
}

/** The first run of three, by rows from the top. */
export function findRun(board: Board) {
  for (const star of board.flat()) {
    const match = mark(board, star, nothing)
    if (match.points) return match
  }
}

/** Lets the stars above the marked ones fall into their places, and new ones after them. */
export function clearMarked(board: Board, marked: Set<Star>): Board {
  const columns = places.map((x) => {
    const left = places.map((y) => board[y]![x]!).filter((star) => !marked.has(star))
    const missing = SIDE - left.length
    return places.map((y) => (y < missing ? newStar(x, y) : { ...left[y - missing]!, y }))
  })
  return places.map((y) => columns.map((column) => column[y]!))
}
