import type { ChatroomLevel, Level } from '#contract/levels'

/**
 * Each level begins at the number of points beside its title and ends where the next one begins. The last one has no
 * end, only a goal.
 */
function ladder(name: string, steps: [min_number: number, title: string][]): Level[] {
  return steps.map(([min_number, title], i) => ({
    id: i + 1,
    title,
    min_number,
    max_number: (steps[i + 1]?.[0] ?? min_number * 10) - 1,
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
    [0, '新贵'],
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

const privileges = [
  { title: '专属勋章', describe: '资料页展示爵位勋章' },
  { title: '进场提示', describe: '进场时全员可见' },
  { title: '昵称流光', describe: '公屏昵称闪耀流光' },
  { title: '专属气泡', describe: '发言使用爵位气泡' },
  { title: '麦位光圈', describe: '上麦时头像环绕光圈' },
  { title: '房间置顶', describe: '每周置顶房间一次' },
  { title: '专属客服', describe: '遇到问题优先处理' },
  { title: '全站广播', describe: '升级时全站祝贺' },
]

/** Each level has the privileges of the one before it and one more. */
export const chatroomLevels: ChatroomLevel[] = ladders.chatroom.map((level, i) => ({
  ...level,
  avatar: level.level_logo.replace('/assets/', ''),
  privilege: privileges.slice(0, i + 2),
}))

/** The level that a number of points has led to; none below the first. */
export const levelOf = (levels: Level[], points: number) =>
  levels.findLast(({ min_number }) => points >= min_number)
