import { join } from 'node:path'
import { settings } from '../settings'

const inData = (name: string) => join(settings.dataFolder, name)

/** Media of users. Whoever knows the name of a file here may fetch it. */
export const bucket = inData('oss')
/** Photos of identity cards, by the places that they had in the bucket. */
export const cards = inData('cards')
/** Files on their way out, see `unnamed.mjs`. */
export const unnamed = inData('unnamed')
/** Files that are still on their way. */
export const arriving = inData('arriving')

/** Small copies of the pictures in a folder. */
export const smallOf = (folder: string) => `${folder}-small`
