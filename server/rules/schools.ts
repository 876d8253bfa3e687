import { readFileSync } from 'node:fs'

const file = new URL('../../contract/schools.json', import.meta.url)
const { list } = JSON.parse(readFileSync(file, 'utf8')) as typeof import('#contract/schools.json')

/** The names of all schools that the app offers, by their numbers. */
export const schools = new Map(list.flatMap(({ data }) => data).map(({ id, name }) => [id, name]))
