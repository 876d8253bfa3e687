/** What a mood tag can be shown in. They go into styles of others' phones, so the server takes no other. */
export const moodColours = [
  '#3b99ff',
  '#ff9100',
  '#a480ff',
  '#ff6d00',
  '#8bc349',
  '#5c6ac0',
  '#40c4ff',
  '#f74881',
  '#f36',
  '#61c2f0',
  '#f441a5',
  '#ffeb3b',
] as const
