/** The seconds that each sound of the sample world takes. */
const lengths: Record<string, string> = {
  morning: '06',
  stroll: '06',
  rain: '08',
  campfire: '06',
  seaside: '09',
}

/** A sound as posts and voice introductions hold it. */
export const soundOf = (name: string) => ({
  type: 'audio' as const,
  value: `sounds/${name}.m4a`,
  seconds: `00:00:${lengths[name]}`,
  audioPlay: true,
})
