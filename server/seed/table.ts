/** Reads a text table: one row a line, cells parted by "|". */
export const rowsOf = (table: string) =>
  table
    .split('\n')
    .filter((line) => line.includes('|'))
    .map((line) => line.split('|').map((cell) => cell.trim()))
