/**
 * What a link from outside may show in the app, by the number of what was shared: pages of its route table that do
 * nothing by themselves. The links are on pages that anybody can write, so nothing else in an address counts.
 */
const linked = {
  post: ['pages/square/detail', 'id'],
  video: ['pages/publish/videolist', 'vid'],
  person: ['pages/user/viewuser', 'uid'],
  group: ['pages/chat/crowdchat', 'session_code'],
} as const

export type Linked = keyof typeof linked

/** Where the app shows something that was shared: "/#/pages/square/detail?id=7". */
export function appLink(kind: Linked, number: number) {
  const [path, field] = linked[kind]
  return `/#/${path}?${field}=${number}`
}

/** What such a link leads to, by what follows its "#". */
export function readAppLink(hash: string): { kind: Linked; number: number } | undefined {
  const [address, query] = hash.split('?')
  for (const [kind, [path, field]] of Object.entries(linked)) {
    const number = Number(new URLSearchParams(query).get(field))
    if (address === `/${path}` && Number.isSafeInteger(number) && number > 0)
      return { kind: kind as Linked, number }
  }
}
