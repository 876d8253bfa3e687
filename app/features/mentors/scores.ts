/** What buyers score a mentor's service by, and the fields that hold it. */
export const scores = [
  ['技术水平', 'technical_average_score'],
  ['服务态度', 'service_average_score'],
  ['声音质感', 'sound_average_score'],
] as const
