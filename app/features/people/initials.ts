const pinyin = new Intl.Collator('zh-Hans-CN')

/** The first character of each letter in the order of pinyin. No syllable begins with I, U or V. */
const firsts = [...'阿八嚓哒妸发旮哈讥咔垃痳拏噢妑七呥扨它穵夕丫帀']
const letters = [...'ABCDEFGHJKLMNOPQRSTWXYZ']

function initialOf(name: string) {
  const [first = ''] = name
  if (/[a-z]/i.test(first)) return first.toUpperCase()
  if (!/\p{Script=Han}/u.test(first)) return '#'
  return letters[firsts.findLastIndex((start) => pinyin.compare(start, first) <= 0)] ?? '#'
}

/** Entries by the initials of their names, in the order of an address book. */
export function groupByInitial<Entry>(entries: Entry[], nameOf: (entry: Entry) => string) {
  const groups = new Map([...'ABCDEFGHIJKLMNOPQRSTUVWXYZ#'].map((letter) => [letter, [] as Entry[]]))
  for (const entry of entries.toSorted((one, other) => pinyin.compare(nameOf(one), nameOf(other))))
    groups.get(initialOf(nameOf(entry)))!.push(entry)
  return [...groups].filter(([, group]) => group.length)
}
