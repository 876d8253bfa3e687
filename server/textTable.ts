type Words<Text extends string> = Text extends `${infer First} ${infer Rest}` ? First | Words<Rest> : Text

/**
 * Reads a text table under the names of its columns: one row a line, cells parted by "|". Cells that a short line
 * lacks are empty.
 */
export const rowsOf =
  <Names extends string>(names: Names) =>
  ([table]: TemplateStringsArray) =>
    table!
      .split('\n')
      .filter((line) => line.includes('|'))
      .map((line) => {
        const cells = line.split('|')
        const row = names.split(' ').map((name, i) => [name, cells[i]?.trim() ?? ''])
        return Object.fromEntries(row) as Record<Words<Names>, string>
      })
