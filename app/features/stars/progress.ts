import type { Level } from '#contract/levels'

/** How far points have led through a level, in percent: more than 100 when they have passed it already. */
export function levelProgress(points: number, { min_number, max_number }: Level) {
  // Whoever has reached a level of a single point has all of it.
  if (min_number === max_number) return 100
  return ((points - min_number) / (max_number - min_number)) * 100
}
