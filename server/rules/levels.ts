import type { Level } from '#contract/user'

/** Each level begins at the number of points beside its title and ends where the next one begins. */
function ladder(name: string, steps: [min_number: number, title: string][]): Level[] {
  return steps.map(([min_number, title], i) => ({
    id: i + 1,
    title,
    min_number,
    max_number: (steps[i + 1]?.[0] ?? 1e9) - 1,
    level_logo: `/assets/levels/${name}-${i + 1}-logo.svg`,
    level_sign: `/assets/levels/${name}-${i + 1}.svg`,
  }))
}

export const ladders = {
  common: ladder('common', [
    [0, '初来乍到'],
    [100, '小有名气'],
    [500, '崭露头角'],
    [1500, '人气之星'],
    [4000, '闪耀达人'],
    [10000, '万众瞩目'],
    [30000, '传奇人物'],
  ]),
  chatroom: ladder('chatroom', [
    [100, '男爵'],
    [1000, '子爵'],
    [5000, '伯爵'],
    [20000, '侯爵'],
    [80000, '公爵'],
    [300000, '国王'],
  ]),
  liveroom: ladder('liveroom', [
    [100, '青铜守护'],
    [1000, '白银守护'],
    [5000, '黄金守护'],
    [20000, '铂金守护'],
    [80000, '钻石守护'],
  ]),
}

/** The level that a number of points has led to; none below the first. */
export const levelOf = (levels: Level[], points: number) =>
  levels.findLast(({ min_number }) => points >= min_number)
