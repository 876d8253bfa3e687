/**
 * Draws the pictures that ship with the app and the local server. They are kept in the repository;
 * this is for changing them: `npm install`, then `npm run draw avatars` in this folder.
 */
import { avatars } from './avatars'
import { brand } from './brand'
import { gifts } from './gifts'
import { openStudio } from './studio'

const groups = { avatars, brand, gifts }

const asked = process.argv.slice(2)
const studio = await openStudio()
for (const [name, pictures] of Object.entries(groups)) {
  if (asked.length && !asked.includes(name)) continue
  for (const { file, markup, width, height } of pictures) await studio.draw(file, markup, width, height)
  console.log(`${name}: ${pictures.length} pictures`)
}
await studio.close()
