import { z } from 'zod'
import { whole } from '../fields'

// The shop pages send numbers as they have them, and an empty text as long as nothing is chosen.

/** The number of a category, a sort code and the like; 0 without a choice. */
export const choice = z
  .union([z.literal('').transform(() => 0), whole])
  .pipe(z.int())
  .default(0)

export const page = whole.pipe(z.int().min(1)).default(1)
export const rows = whole.pipe(z.int().min(1).max(100)).default(20)

export const yes = z.union([z.boolean(), z.stringbool()]).pipe(z.boolean()).default(false)
