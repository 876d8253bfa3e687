interface Choice {
  title: string
  description?: string
}

/** Who may see a post, in the order of the list, by `is_all`. */
export const visibilities = new Map<string, Choice>([
  ['1', { title: '广场可见', description: '所有人可见' }],
  ['2', { title: '仅主页可见', description: '他人只能在你的主页看到' }],
  ['5', { title: '仅广场分类可见', description: '只能在所属广场分类中可见' }],
  ['4', { title: '仅关注好友可见', description: '密友、你关注的人，关注你的人可见' }],
  ['3', { title: '仅陌生人可见', description: '密友、你关注的人，关注你的人均不可见' }],
  ['7', { title: '仅自己可见' }],
])

/** Who may comment on it, by `is_talk`. */
export const whoCanTalk = new Map([
  ['1', '允许所有人评论'],
  ['2', '允许关注我的人评论'],
  ['3', '允许我关注的人评论'],
  ['0', '不允许所有人评论'],
])
