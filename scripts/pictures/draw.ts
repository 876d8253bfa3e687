/**
 * Draws the pictures that ship with the app and the local server. They are kept in the repository;
 * this is for changing them: `npm install`, then `npm run draw` in this folder, followed by the names of groups
 * or single pictures when not all are wanted.
 */
import { avatars } from './avatars'
import { brand } from './brand'
import { gifts } from './gifts'
import { guide } from './guide'
import { landscapes } from './landscapes'
import { marks } from './marks'
import { meeting } from './meeting'
import { stillLifes } from './still-lifes'
import { emojiSet, faces, movingStickers, writeCatalogue } from './stickers'
import { tasks } from './tasks'
import { openStudio, type Picture } from './studio'

const groups: Record<string, Picture[]> = {
  avatars,
  brand,
  gifts,
  landscapes,
  marks,
  stillLifes,
  emojiSet,
  movingStickers,
  faces,
  guide,
  meeting,
  tasks,
}

const asked = process.argv.slice(2)
const studio = await openStudio()
for (const [name, pictures] of Object.entries(groups)) {
  for (const picture of pictures) {
    if (asked.length && !asked.some((word) => word === name || picture.file.includes(`/${word}.`))) continue
    await studio.draw(picture)
    console.log(picture.file)
  }
}
await studio.close()
writeCatalogue()
